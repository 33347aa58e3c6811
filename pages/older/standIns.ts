// What the pages and their libraries call and the web views of older phones lack, from Chromium 80 on. It comes before each page.

/** As the browser's own would be: a form's script may go through a list with "for … in". */
const add = (owner: object | undefined, name: string, value: unknown) => {
  if (owner && !(name in owner)) Object.defineProperty(owner, name, { value, writable: true, configurable: true });
};

function at(this: ArrayLike<unknown>, index: number) {
  const place = Math.trunc(index) || 0;
  return this[place < 0 ? this.length + place : place];
}
for (const { prototype } of [Array, String, Object.getPrototypeOf(Uint8Array)]) add(prototype, 'at', at);

add(Object, 'hasOwn', (owner: object, name: PropertyKey) => Object.prototype.hasOwnProperty.call(owner, name));

add(String.prototype, 'replaceAll', function (this: string, wanted: string | RegExp, replacement: string) {
  const pattern = wanted instanceof RegExp ? wanted : new RegExp(wanted.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&'), 'g');
  return this.replace(pattern, replacement);
});

add(crypto, 'randomUUID', () =>
  '10000000-1000-4000-8000-100000000000'.replace(/[018]/g, (sign) =>
    (Number(sign) ^ (crypto.getRandomValues(new Uint8Array(1))[0] & (15 >> (Number(sign) / 4)))).toString(16),
  ),
);

// The thread that reads PDF files has no document.
add(globalThis.Element?.prototype, 'replaceChildren', function (this: Element, ...children: Node[]) {
  this.textContent = '';
  this.append(...children);
});

/** One number for all that happens in the same frame. */
let frame: number | undefined;
add(globalThis.document, 'timeline', {
  get currentTime() {
    if (frame === undefined) requestAnimationFrame(() => (frame = undefined));
    return (frame ??= performance.now());
  },
});
