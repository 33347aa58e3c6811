/* global qm, qmApi */
const CALLERS = ['A passer-by', 'The harbour office', "The ship's crew"];

addEventListener('DOMContentLoaded', () => {
  const source = document.querySelector('[name=source]');
  document.getElementById('ask-source')?.addEventListener('click', () => {
    // promptButtons is given its callback as a name in text, so the function must be on qm before
    // the call.
    qm.setSource = (caller) => (source.value = caller);
    qmApi.promptButtons('Who has called?', JSON.stringify(CALLERS), 'qm.setSource');
  });
});
