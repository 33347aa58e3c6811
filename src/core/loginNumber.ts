let login = 0;

/** Called when a log-in begins and when it ends. */
export const nextLogin = () => {
  login += 1;
};

/**
 * For what is no deferred action, and so does not end with its log-in by itself:
 * `const current = sameLogin(); await answer; if (!current()) return;`
 */
export const sameLogin = () => {
  const began = login;
  return () => login === began;
};
