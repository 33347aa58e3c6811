import { CrashReporter } from '../../platform/crash';
import { NotifyModule } from '../../platform/notify';
import { dispatch, state } from '../../store/access';
import { hasConnection } from '../account/slices';
import { toggleActiveGroup } from '../sets/actions';
import { clearPendingActions } from '../sets/lifecycle';
import { myGroups } from '../sets/selectors';
import { setRoute } from '../view/navigation';
import { ROUTES } from '../view/route';
import { hideModal } from '../view/slices';
import { EmergencyAlertActions } from './emergencyAlert';
import { followCaller } from './followCaller';

/** Takes the user to whoever called for help, and follows that device on the map. */
export const respond = (alert: string, target: string) => {
  try {
    // Whoever has been taken out of the set meanwhile finds the caller from the own workspace.
    const isLost = hasConnection(state()) && !(alert in myGroups(state()));
    const set = isLost ? state().me : alert;
    dispatch(followCaller(set, target));
    dispatch(toggleActiveGroup(set));
    dispatch(setRoute(ROUTES.maps));
    dispatch(hideModal());
    dispatch(clearPendingActions());
    dispatch(EmergencyAlertActions.alertResponse());
    NotifyModule.cancelEmergencyAlarm();
  } catch (error) {
    CrashReporter.report(error);
  }
};
