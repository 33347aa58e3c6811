/** The text behind base64, also in the letters of addresses. The first page would come with a whole library for it. */
export const decodeText = (text: string) => {
  const bytes = atob(text.replaceAll('-', '+').replaceAll('_', '/'));
  return decodeURIComponent(bytes.replace(/[^]/g, (byte) => `%${byte.charCodeAt(0).toString(16).padStart(2, '0')}`));
};
