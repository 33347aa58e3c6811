let logOut = () => {};

/** For the session, which lies above everything that may have to end it. */
export const bringLogOut = (given: typeof logOut) => {
  logOut = given;
};

/** Signs me out because there is nothing left to do here. */
export const endSession = () => logOut();
