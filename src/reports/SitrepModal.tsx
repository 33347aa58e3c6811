/*
 * Shows a situation report as a web page inside a modal, with a header to edit, save, cancel or
 * submit it. A ReportForm object holds the state and does the work; the component subscribes to
 * it, feeds it what the store knows and passes the page's events on to it. In return the form
 * reaches the page through a function that runs scripts in it. When the page needs a picture, a
 * place or an answer, the form's state holds a question, and the matching dialog opens over the
 * report.
 */
import { useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { shallowEqual } from 'react-redux';
import { QM_GREEN, QM_WHITE } from '../core/colors';
import { isUrgent } from '../data/alerts/urgency';
import { isInBin } from '../data/files/isInBin';
import type { SetRecord } from '../data/sets/types';
import { CommonIcons } from '../icons/common';
import { MiddleText } from '../platform/middleText';
import { ForeignPage, type WebPageHandle } from '../platform/webPage';
import { useSelect } from '../store/hooks';
import { BackArrow } from '../ui/BackArrow';
import { IconButton } from '../ui/IconButton';
import { Shield } from '../ui/Layer';
import { featureModals } from '../ui/modalRegistry';
import { ModalWindow } from '../ui/ModalWindow';
import { Progress } from '../ui/Progress';
import { PromptButtons } from '../ui/PromptButtons';
import { SelectModal } from '../ui/SelectModal';
import { Spinner } from '../ui/Spinner';
import { centeredRow, font } from '../ui/styles';
import { TALK_TOP, useTalkButton } from '../ui/talkButton';
import { openLink } from '../ui/urlify';
import { InfoCard } from './InfoCard';
import { knownOf } from './known';
import { completePage } from './page';
import { RefusedCard } from './RefusedCard';
import { jidOf, ReportForm, type Opener } from './reportForm';
import { isGone } from './rules';

/**
 * Taken from the registry once, when this module is first evaluated; an entry replaced later would
 * not be seen here.
 */
const { CoordinateModal, FileModal } = featureModals;

/**
 * Compared with the form_type of the report's type. A type that is missing or not listed gets no
 * submit button.
 */
const SUBMITTABLE = new Set(['form-workflow', 'form-simple', 'form-confidential']);

/** Where to look for pictures that are stored already. */
const rootsOf = (set: SetRecord | undefined, container: string | undefined) => {
  // A user's set points to its archive only when opened from the container 'archive', otherwise to
  // its root node; sets of a department or site use the archive in any case. A set without that
  // node gives undefined, not a list with a hole in it.
  if (!set) return undefined;
  const isArchive = set.type === 'dept' || set.type === 'site' || (set.type === 'user' && container === 'archive');
  const root = isArchive ? set.archiveNodeId : set.rootNodeId;
  return root ? [root] : undefined;
};

const Form = (opener: Opener) => {
  const { t } = useTranslation();
  // Empty while no page is mounted, as during loading or after a crash.
  const frame = useRef<WebPageHandle>(null);
  // Made by the initializer, so one form lasts as long as this component is mounted, and each
  // opening of the modal begins with a new one.
  const [form] = useState(() => new ReportForm());
  // Both functions are passed without their object, so they must work when called on their own.
  // getState has to return the same object until something changes, or React would render again
  // and again.
  const shown = useSyncExternalStore(form.subscribe, form.getState);
  const { sitrep, mode, loaded, page, question } = shown;
  // The form's own jid goes first, then the one the report was opened with. Empty text means that
  // there is neither.
  const jid = jidOf(shown) ?? (opener.jid || '');

  // Compared field by field, so a new object with the same contents does not cause another render.
  const known = useSelect((state) => knownOf(state, jid, opener.sitrepType), shallowEqual);
  const theme = useSelect((state) => state.theme);
  const talks = useTalkButton();
  // Without a list of dependencies this runs after every render, so the form works with the latest
  // opener and store data. It stands before the next effect because effects run in order: at
  // mounting, follow is called before start.
  useEffect(() => form.follow(opener, known));
  // The frame is looked up when a script is run, not when the form starts, so scripts reach the
  // page that is mounted then. With no page they are dropped.
  useEffect(() => form.start((script) => frame.current?.run(script)), [form]);
  // Whoever responds to a call for help is led away from here.
  const isCalled = useSelect(isUrgent);
  // Runs when the call begins, and also at mounting if there is one already; the end of a call
  // does nothing.
  useEffect(() => {
    if (isCalled) form.askForDraft();
  }, [isCalled, form]);

  // What has not reached the server yet is mine.
  const isDeleted = isGone(shown, opener, known);
  // A jid without '@', the empty one included, needs no permission. One with '@' needs the key for
  // changing objects, and an object that is not known yet counts as having no permissions.
  const mayEdit = loaded && !isDeleted && (!jid.includes('@') || 'objects.change_object' in (known.object?.permissions ?? {}));
  const isEditing = mode === 'edit';
  // Whoever is writing already can always save: what the server does not take can be kept elsewhere.
  const hasAction = !page.hasCrashed && (mayEdit || (loaded && isEditing));
  // Even an empty reason counts as refused, so this must stay a comparison with undefined. A
  // refused report shows no saving spinner, and outside editing it gets the card with the reason.
  const isRefused = known.report?.refused !== undefined;
  // Wider than isDeleted, as it includes reports in the bin. It only picks the message and whether
  // to show it; the right to edit does not depend on it.
  const wasDeleted = useSelect((state) => isDeleted || isInBin(state, jid));
  const isSubmitted = !!known.report?.pendingSubmit;
  // Whether the question before submitting is open. This one is kept here and not in the form,
  // which hears only of a confirmed answer.
  const [submits, setSubmits] = useState(false);
  // Closes the question first, then hands over to the form.
  const confirmSubmit = () => {
    setSubmits(false);
    form.handleConfirmSubmit();
  };
  const name = sitrep?.name ?? '';
  // Without both of these the page cannot be completed, and the progress view stands in its place.
  const { template, type } = known;

  // The page is keyed by its round, so a new round mounts a fresh page instead of changing the old
  // one. The dialogs for a picture and a place are mounted only for their question, so they begin
  // anew each time; the others stay mounted and are told whether they are visible.
  return (
    <>
      <ModalWindow visible accessibilityLabel={name || t('common:nouns:sitrep')}>
        <View style={styles.header}>
          {!isEditing && <BackArrow onPress={form.requestClose} />}
          <View style={styles.name}>
            <MiddleText role="heading" style={styles.title}>
              {name}
            </MiddleText>
          </View>
          {sitrep?.pending && !isRefused && <Spinner color={QM_GREEN} accessibilityLabel={t('common:actions:saving')} />}
          {isEditing && (
            <IconButton
              svgFunction={CommonIcons.cancelIcon()}
              svgWidth={28}
              svgHeight={28}
              onPress={form.handleCancel}
              accessibilityLabel={t('common:actions:cancel')}
            />
          )}
          {hasAction && (
            <IconButton
              svgFunction={isEditing ? CommonIcons.confirmIcon() : CommonIcons.pencil()}
              svgWidth={30}
              svgHeight={30}
              onPress={isEditing ? form.save : form.edit}
              accessibilityLabel={t(isEditing ? 'common:actions:save' : 'common:actions:edit')}
            />
          )}
          {!isEditing && mayEdit && SUBMITTABLE.has(type?.form_type ?? '') && (
            <IconButton
              svgFunction={CommonIcons.submitIcon()}
              svgWidth={30}
              svgHeight={30}
              // Until it is saved again there is nothing more to submit.
              disabled={isSubmitted}
              btnStyle={isSubmitted && styles.done}
              onPress={() => setSubmits(true)}
              accessibilityLabel={t('common:actions:submit')}
            />
          )}
          <Shield key={mode} />
        </View>
        {isRefused && !isEditing && <RefusedCard report={known.report!} onDropped={form.takeDropped} />}
        {loaded && !mayEdit && (isEditing || wasDeleted) && (
          <InfoCard isUrgent>{t(wasDeleted ? 'mobile:itemWasDeleted' : 'common:msg:noPermissionsForSelection')}</InfoCard>
        )}
        {loaded && page.sitrep && !page.hasCrashed && template && type ? (
          <ForeignPage
            key={page.round}
            ref={frame}
            title={name}
            html={completePage(template, page.sitrep, type, page.mode, page.isDraft)}
            startScript={talks ? `document.body.style.paddingBottom = '${TALK_TOP.window}px'` : undefined}
            onLoad={form.onLoad}
            onMessage={form.onMessage}
            // Its script can press a link by itself.
            onLink={(address) => void openLink(address, false)}
            onEnd={form.onEnd}
            background="#000"
          />
        ) : (
          <Progress
            failed={!!shown.failure}
            broken={page.hasCrashed || shown.failure === 'refused'}
            onRetry={page.hasCrashed ? form.renewPage : form.load}
          />
        )}
      </ModalWindow>
      <SelectModal
        visible={shown.asksToOverwrite}
        prompt={t('mobile:overwriteSitrepCopy')}
        onSubmit={form.takeStored}
        onRequestClose={form.keepMine}
        theme={theme}
      />
      <SelectModal
        visible={submits}
        prompt={t('mobile:sureTosubmitForm')}
        onSubmit={confirmSubmit}
        onRequestClose={() => setSubmits(false)}
        theme={theme}
      />
      {question?.kind === 'picture' && (
        <FileModal
          visible
          modal
          canPublish
          imagesOnly
          label={t('mobile:attachImage')}
          rootNodes={rootsOf(opener.set, opener.container)}
          onFileSelect={form.handleFileSelect}
          onRequestClose={form.closeQuestion}
        />
      )}
      {question?.kind === 'place' && (
        <CoordinateModal
          visible
          defaultValue={question.start}
          onSubmit={form.handlePickLocation}
          onRequestClose={form.closeQuestion}
          theme={theme}
        />
      )}
      <PromptButtons
        visible={question?.kind === 'prompt'}
        message={question?.kind === 'prompt' ? question.message : undefined}
        buttons={question?.kind === 'prompt' ? question.buttons : []}
        onPress={form.onPressPromptButton}
      />
    </>
  );
};

/** A situation report in the form that its department has made for it. */
export const SitrepModal = ({ visible, ...opener }: Opener & { visible: boolean }) => (visible ? <Form {...opener} /> : null);

/**
 * The faded look goes with the disabled submit button.
 */
const styles = StyleSheet.create({
  header: { ...centeredRow, gap: 8, minHeight: 58, paddingHorizontal: 8, borderBottomWidth: 1, borderColor: 'rgba(255,255,255,0.3)' },
  name: { flex: 1, paddingHorizontal: 8 },
  title: { color: QM_WHITE, ...font.BOLD, fontSize: 18 },
  done: { opacity: 0.3 },
});
