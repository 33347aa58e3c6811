import { wait } from '../../../src/core/utils';
import { hasConnection } from '../../../src/data/account/slices';
import { registerSessionWork } from '../../../src/data/connection';
import { locked } from '../../../src/net/database';
import { connected } from '../../../src/reports/connected';
import { startUp } from '../../../src/root/startUp';
import { AppStore } from '../../../src/root/store';
import { initialLoginComplete } from '../../../src/session/actions';
import { session } from '../../../src/session/session';
import { SessionManager } from '../../../src/session/SessionManager';
import { bindStore, dispatch, state } from '../../../src/store/access';
import { auth } from './account';
import { openScreens } from './screens';

export { signIn } from './account';
export { device, kept, look, openReports, readEverything } from './sight';
export { settleRefused, whatWaits } from './rest';
export { STEPS } from './steps';

bindStore(AppStore);
registerSessionWork({ connected });

/** As the pages do between the log-in and the main screen. */
const connect = async () => {
  const isWanted = () => !!auth.get().authorizationState?.isAuthorized && state().initialLogin;
  while (isWanted()) {
    if (await dispatch(SessionManager.connect())) return void dispatch(initialLoginComplete());
    await wait(2500);
  }
};
let isAuthorized = false;
auth.subscribe(() => {
  const before = isAuthorized;
  isAuthorized = !!auth.get().authorizationState?.isAuthorized;
  if (isAuthorized && !before) void connect();
});

/** From the first page on: whoever was signed in is so again. `choose` answers the app's questions. */
export const start = async (choose: () => boolean) => {
  openScreens(choose);
  await startUp();
  const { servers, server } = state();
  void auth.restore(servers[server ?? '']?.address);
};

/** Completes when the server has let go of the session. */
export const signOut = async () => {
  await auth.get().signOut();
  await session.serverLogout;
};

/** Completes when what has been typed so far is in the account's database. */
export const noted = () => locked(async () => {});

export const isConnected = () => hasConnection(state());
export const me = () => state().me.split('@')[0];
export const watch = (changed: () => void) => AppStore.subscribe(changed);
export { state };
