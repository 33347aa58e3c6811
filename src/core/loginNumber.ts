let login = 0;

/** Called when a log-in begins and when it ends. */
export const nextLogin = () => {
  login += 1;
};

/**
 * What began under one log-in changes nothing under the next:
 * `const current = sameLogin(); await answer; if (!current()) return;`
 */
export const sameLogin = () => {
  const began = login;
  return () => login === began;
};
