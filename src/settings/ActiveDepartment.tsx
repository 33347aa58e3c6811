import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet } from 'react-native';
import { ProfileApi } from '../data/account/profileApi';
import { myDepts } from '../data/sets/selectors';
import { setRoute } from '../data/view/navigation';
import { ROUTES } from '../data/view/route';
import { dispatch, type Thunk } from '../store/access';
import { useSelect } from '../store/hooks';
import { ClearOfTalk } from '../ui/ClearOfTalk';
import { ConfirmCancelButtons } from '../ui/ConfirmCancelButtons';
import { ModalWindow } from '../ui/ModalWindow';
import { ScreenHeader } from '../ui/ScreenHeader';
import { flashFailure } from './changeMe';
import { Choice } from './Choice';

/** The department itself changes when the server pushes my changed profile. */
const askForDepartment =
  (default_dept: string, onDone: () => void): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const reply = await ProfileApi.updateProfile(getState().me, { default_dept });
    // Whoever has signed out meanwhile goes nowhere.
    if (!getState().me) return;
    // A missing reply counts as a failure just like a refusal, so both leave the route as it was.
    if (!reply?.success) return flashFailure(reply);
    onDone();
    dispatch(setRoute(ROUTES.groups));
  };

/** Chooses the department in which I work. */
export const ActiveDepartment = ({ visible, onRequestClose }: { visible: boolean; onRequestClose: () => void }) => {
  const { t } = useTranslation();
  const theme = useSelect((state) => state.theme);
  const depts = useSelect(myDepts);
  const current = useSelect(({ defaultDept }) => defaultDept);
  // The department in force serves only as the first value; from then on the mark moves by taps
  // alone, whatever the store says.
  const [marked, setMarked] = useState(current);
  const [isAsking, setIsAsking] = useState(false);
  const title = t('header:setActiveDepartment');

  const confirm = () => {
    setIsAsking(true);
    // The button stays disabled until the thunk has settled, so one press cannot send two
    // requests.
    void dispatch(askForDepartment(marked, onRequestClose)).then(() => setIsAsking(false));
  };
  return (
    <ModalWindow visible={visible} onRequestClose={onRequestClose} accessibilityLabel={title}>
      <ClearOfTalk style={styles.window}>
        <ScreenHeader label={title} />
        <ScrollView role="radiogroup" style={styles.list}>
          {Object.values(depts)
            .filter(({ myAffiliation }) => myAffiliation === 'member')
            .map(({ jid, alias, name = '' }) => (
              <Choice key={jid} text={alias || name} isChosen={jid === marked} onPress={() => setMarked(jid)} />
            ))}
        </ScrollView>
        <ConfirmCancelButtons theme={theme} confirmBtnDisabled={isAsking} handleAction={confirm} handleRequestClose={onRequestClose} />
      </ClearOfTalk>
    </ModalWindow>
  );
};

const styles = StyleSheet.create({ window: { padding: 10 }, list: { flex: 1 } });
