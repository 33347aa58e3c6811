/** What a changed membership asks of the session and of the positions. They stand above this folder and set it here. */
export const Upward = {
  /** My department has let me go. */
  logOut: (): unknown => undefined,
  /** A set that I have joined or left may want to know where I am. */
  checkTrackingMode: (): unknown => undefined,
};
