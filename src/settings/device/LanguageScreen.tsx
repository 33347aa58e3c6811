/*
 * Lists the languages and applies the one pressed. If it runs in the same direction as the
 * interface, it is loaded, put into the store and saved right away; otherwise a confirmation comes
 * first, and the interface is recreated afterwards. Both ways go through one serial queue, so
 * loading and saving of two choices never mix. Failures to load are told inside the queue,
 * failures to save by the callers.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { QM_LIGHT_BLUE } from '../../core/colors';
import { Config } from '../../core/deviceConfig';
import { flashMessage } from '../../core/flashMessage';
import { isFound } from '../../core/utils';
import { setLanguage } from '../../data/account/language';
import { tellUnkept } from '../../data/transfers/failure';
import { changeLanguage, i18n, LANGUAGES, runsFromRight } from '../../i18n';
import { CrashReporter } from '../../platform/crash';
import { isRightToLeft, setRightToLeft } from '../../platform/direction';
import { withReasons } from '../../platform/files';
import { isOutdated } from '../../platform/release';
import { createSerial } from '../../platform/serial';
import { UtilsModule } from '../../platform/utils';
import { dispatch } from '../../store/access';
import { useSelect } from '../../store/hooks';
import { FlatListWithFilter } from '../../ui/FlatListWithFilter';
import { InputListItem } from '../../ui/InputListItem';
import { ScreenHeader } from '../../ui/ScreenHeader';
import { useRowsClearOfTalk } from '../../ui/talkButton';
import { Confirmation } from '../Confirmation';

/** Of two quick choices the last one holds, however long the texts of the first take to load. */
const inTurn = createSerial();

/** Tells whether the texts have come. */
const speak = (code: string) =>
  inTurn(async () => {
    // Covers the loading alone. If it fails, store and Config keep the former language and the
    // answer is false; a failing `Config.set` rejects instead, and ends in the `tellUnkept` of
    // whoever called.
    try {
      await changeLanguage(code);
    } catch (error) {
      CrashReporter.report(error);
      flashMessage(i18n.t((await isOutdated()) ? 'mobile:upgradePolicy:updateHeader' : 'common:err:checkConnection'));
      return false;
    }
    // Comes after the loading, so that the list doesn't mark a language whose texts are missing.
    dispatch(setLanguage(code));
    await withReasons(() => Config.set('language', code));
    return true;
  });

/** The interface comes back in the other direction, and has to find the choice. */
const turnAround = async (code: string) => {
  // Without the texts there is no turning. If saving rejects, the two steps below are skipped as
  // well, so the interface isn't recreated with a choice it couldn't find.
  if (!(await speak(code))) return;
  await setRightToLeft(runsFromRight(code));
  await UtilsModule.recreateUI();
};

export const LanguageScreen = ({ onClose }: { onClose: () => void }) => {
  const { t } = useTranslation();
  const current = useSelect((state) => state.language);
  const [pending, setPending] = useState<string>();
  // The name in the present language and the language's own name for itself; rows show both, and
  // the filter searches both.
  const names = (code: string) => [t(`lang:${code}`), t(`lang:native:${code}`)];

  const choose = (code: string) => {
    // In an interface that runs from the left, `de` gives false === false and applies at once,
    // while `ar` gives true === false and waits in `pending` for the confirmation.
    if (runsFromRight(code) === isRightToLeft()) speak(code).catch(tellUnkept);
    else setPending(code);
  };
  const confirm = () => {
    if (pending) turnAround(pending).catch(tellUnkept);
    // Closes the confirmation without waiting. `turnAround` got the code as an argument, so
    // clearing it here takes nothing away from it.
    setPending(undefined);
  };
  // The marked row depends on `current`, which is not part of the list's data; that is why the
  // list also gets it as `extraData`.
  const renderItem = ({ item: code }: { item: string }) => {
    const [label, description] = names(code);
    return (
      <View style={code === current && styles.current}>
        <InputListItem label={label} description={description} onPress={() => choose(code)} />
      </View>
    );
  };
  return (
    <View style={styles.page}>
      <ScreenHeader label={t('settings:menu:language')} onPressBack={onClose} />
      <FlatListWithFilter
        data={LANGUAGES}
        filterFn={(code, search) => isFound(search, ...names(code))}
        keyExtractor={(code) => code}
        renderItem={renderItem}
        extraData={current}
        contentContainerStyle={useRowsClearOfTalk()}
      />
      <Confirmation
        message={t('settings:menu:appRestartConfirmation')}
        visible={!!pending}
        handleCancel={() => setPending(undefined)}
        handleConfirm={confirm}
      />
    </View>
  );
};

const styles = StyleSheet.create({
  page: { flex: 1 },
  current: { backgroundColor: QM_LIGHT_BLUE },
});
