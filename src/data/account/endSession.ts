import { createListeners } from '../../platform/subscription';

let logOut = () => {};

/** For the session, which lies above everything that may have to end it. */
export const bringLogOut = (given: typeof logOut) => {
  logOut = given;
};

/** Signs me out because there is nothing left to do here. */
export const endSession = () => logOut();

const refused = createListeners<void>();
/** The server no longer lets me in, for whatever reason. */
export const onRefusedLogin = refused.add;
export const noteRefusedLogin = () => refused.emit();
