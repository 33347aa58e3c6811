/*
 * Checks that DOMParser answers broken text with a "parsererror" root instead of throwing, and
 * that text written to XML comes back the same.
 */
import { DOMImplementation, DOMParser, XMLSerializer } from './xml';

const root = (text: string) => new DOMParser().parseFromString(text).documentElement?.tagName;

test.each([
  ['<a><b/></a>', 'a'],
  ['<a><b></a>', 'parsererror'],
  ['no markup', 'parsererror'],
  ['', 'parsererror'],
  ['<a x=1/>', 'parsererror'],
  ['<a/><b/>', 'parsererror'],
])('the root of %j is %s', (text, tag) => expect(root(text)).toBe(tag));

test('what is written can be read again, whatever the text holds', () => {
  // Besides markup characters this holds three separators that a parser may take for line breaks.
  // They come back unchanged only because the wrapper normalizes nothing but carriage returns.
  const text = `5 < 6 & "true" 'و' \u2028\u2029\u0085`;
  const document = new DOMImplementation().createDocument('', '');
  const element = document.createElement('a');
  element.setAttribute('name', text);
  element.appendChild(document.createTextNode(text));
  document.appendChild(element);
  const copy = new DOMParser().parseFromString(new XMLSerializer().serializeToString(document)).documentElement;
  expect([copy?.getAttribute('name'), copy?.textContent]).toEqual([text, text]);
});
