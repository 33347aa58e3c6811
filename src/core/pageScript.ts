/** A script as part of the text of a page, which its own text cannot end early. */
export const scriptElement = (script: string, attributes = '') =>
  `<script ${attributes}>${script.replace(/<\/(?=script)/gi, '<\\/').replaceAll('<!--', '<\\!--')}</script>`;
