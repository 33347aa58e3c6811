/**
 * Checks the three entries of a password change and gives the key of the first rule they break, or
 * undefined when they pass.
 */
export const FIELDS = ['currentPass', 'newPass', 'reNewPass'] as const;
export type Entries = Record<(typeof FIELDS)[number], string>;

/** What is wrong with the entries, as the key of its text. */
export const problemOf = ({ currentPass, newPass, reNewPass }: Entries, username = '') => {
  if (!currentPass || !newPass || !reNewPass) return 'mobile:allFieldsRequired';
  if (newPass.toLowerCase() === username.toLowerCase()) return 'validators:passMustBeDiffUsername';
  if (newPass !== reNewPass) return 'validators:passMustMatch';
  if (newPass.length < 8) return 'validators:passAtLeast';
  // Whatever is not a plain a to z counts as the other kind, be it a digit, a sign or an accented
  // letter: "abcdefgh" fails, "abcdefg1" passes.
  return /[a-z]/i.test(newPass) && /[^a-z]/i.test(newPass) ? undefined : 'validators:passMustInclude';
};
