/** Runs in the page: tells what of it can't be reached, read or told apart. It has to stand by itself, without imports. */
export const findFaults = () => {
  const CONTROLS =
    'a[href], button, input, textarea, select, [role=button], [role=tab], [role=radio], [role=checkbox], [role=switch], [role=slider], [role=link]';
  /** So much may stick out without being missed: the tail of a "g", or a rounded pixel. */
  const SLACK = 3;
  const faults: string[] = [];

  // Boxes of a single pixel, inert parts and what is fully transparent count as not shown.
  const isShown = (element: Element) => {
    const { width, height } = element.getBoundingClientRect();
    return (
      width > 1 && height > 1 && !element.closest('[inert]') && element.checkVisibility({ opacityProperty: true, visibilityProperty: true })
    );
  };
  // The first source that exists wins: aria-label, then the label, then the text. Only if that
  // turns out empty do the placeholder and the picture's alt text step in, so an empty aria-label
  // hides the text of a button.
  const nameOf = (element: Element) => {
    const { labels, placeholder } = element as HTMLInputElement;
    const label = element.getAttribute('aria-label') ?? labels?.[0]?.textContent ?? element.textContent;
    return (label || placeholder || element.querySelector('img')?.alt || '').replace(/\s+/g, ' ').trim();
  };
  // Longer texts end up at exactly 60 characters: 57 and three dots.
  const short = (text: string) => (text.length > 60 ? `${text.slice(0, 57)}...` : text);

  // Gives the scrolling boxes around an element, the nearest first and without the element itself.
  // The one pixel of tolerance keeps rounded heights from passing for something to scroll.
  const scrollers = (element: Element): Element[] => {
    const around = element.parentElement?.closest('*');
    if (!around) return [];
    const scrolls = around.scrollHeight > around.clientHeight + 1 && /auto|scroll/.test(getComputedStyle(around).overflowY);
    return [...(scrolls ? [around] : []), ...scrollers(around)];
  };
  /** Scrolls as far as it takes until something is so. */
  const reach = (element: Element, isSo: () => boolean) => {
    // Asked before anything moves, so that what is already in place is not scrolled.
    if (isSo()) return true;
    // A smooth scroll would still be under way when the next line measures.
    element.scrollIntoView({ block: 'center', inline: 'center', behavior: 'instant' });
    if (isSo()) return true;
    const list = scrollers(element)[0];
    if (!list) return false;
    const middle = list.scrollTop;
    // In the middle something that doesn't scroll along may lie over the element, so places above
    // and below are tried as well. A list 200 pixels high is moved by 40, 80, 120 and 160 both
    // ways. It stays where the search ends.
    for (let way = 40; way < list.clientHeight; way += 40)
      for (const side of [way, -way]) {
        list.scrollTop = middle + side;
        if (isSo()) return true;
      }
    return false;
  };

  const isInside = ({ left, right, top, bottom }: DOMRect) =>
    left >= -SLACK && right <= innerWidth + SLACK && top >= -SLACK && bottom <= innerHeight + SLACK;

  // Tells whether an element would hide what is beneath it. Pictures and fields do; other elements
  // need a background image or a colour that is more than 30 % opaque.
  const paints = (element: Element) => {
    if (/^(img|canvas|video|iframe|path|circle|rect|input|textarea)$/i.test(element.tagName)) return true;
    const { backgroundColor, backgroundImage } = getComputedStyle(element);
    // "rgb(255, 0, 0)" has no fourth number and counts as opaque, while "rgba(0, 0, 0, 0)" gives
    // an alpha of 0.
    const [, , , alpha = '1'] = backgroundColor.match(/[\d.]+/g) ?? [];
    return backgroundImage !== 'none' || Number(alpha) > 0.3;
  };
  const isPart = (one: Element, other: Element) => one.contains(other) || other.contains(one);

  /** What lies over a point of an element. */
  const coverOf = (element: Element, x: number, y: number) => {
    // The hits come from the top down. Once the element itself, a parent or a child is met,
    // whatever follows lies beneath and covers nothing.
    for (const hit of document.elementsFromPoint(x, y)) {
      if (isPart(element, hit)) return undefined;
      if (isShown(hit) && paints(hit)) return hit;
    }
    return undefined;
  };
  const describe = (element: Element | null) => short(nameOf(element?.closest(CONTROLS) ?? element ?? document.body)) || 'something';

  const isArabic = (text: string) => /[\u0600-\u06ff]/.test(text);
  // With plaintext the content decides the direction, so ltr in the style does no harm there.
  const runsFromLeft = ({ direction, unicodeBidi }: CSSStyleDeclaration) => direction === 'ltr' && unicodeBidi !== 'plaintext';

  // Controls: a finger in the middle meets them, and each has a name of its own.
  const names = new Map<string, number>();
  for (const control of document.querySelectorAll<HTMLElement>(CONTROLS)) {
    if (!isShown(control) || control.closest('[aria-hidden=true]')) continue;
    const name = nameOf(control);
    if (!name) faults.push(`nameless: ${control.outerHTML.slice(0, 150)}`);
    // Whoever steers by voice says what is written there first.
    const written = control.hasAttribute('aria-label') ? (control.innerText ?? '').split('\n').find((line) => /\p{L}{2}/u.test(line)) : '';
    if (written && !name.toLowerCase().includes(written.trim().toLowerCase()))
      faults.push(`called otherwise than "${written}": ${short(name)}`);
    // Rows of a talk, tabs and the choices of a question are told apart by what they belong to.
    const owner = control.parentElement?.closest('[role=article], [role=tablist], [role=group][aria-label], [role=radiogroup][aria-label]');
    // The place of the owner among elements of its role becomes part of the key: "Reply" in the
    // first and in the second article are "Reply 0" and "Reply 1", and don't clash.
    const key = `${name} ${owner ? [...document.querySelectorAll(`[role=${owner.getAttribute('role')}]`)].indexOf(owner) : ''}`;
    names.set(key, (names.get(key) ?? 0) + 1);
    // Reported at the second one only, so three of the same name make one fault.
    if (names.get(key) === 2) faults.push(`two of this name: ${short(name)}`);

    const { placeholder = '' } = control as HTMLInputElement;
    if (isArabic(placeholder) && runsFromLeft(getComputedStyle(control, '::placeholder')))
      faults.push(`runs from the left: ${placeholder}`);

    // Set anew at each try, so the report below names what lay there at the last one.
    let hit: Element | null = null;
    // A disabled control only has to be on the screen; what lies over its middle doesn't matter.
    const isDisabled = control.ariaDisabled === 'true' || (control as HTMLButtonElement).disabled;
    const isReached = () => {
      const box = control.getBoundingClientRect();
      hit = document.elementFromPoint(box.x + box.width / 2, box.y + box.height / 2);
      return isInside(box) && (isDisabled || (!!hit && (control.contains(hit) || hit.closest(CONTROLS) === control)));
    };
    if (!reach(control, isReached))
      faults.push(
        `out of reach: ${short(name)}, ${isInside(control.getBoundingClientRect()) ? `under ${describe(hit)}` : 'beside the screen'}`,
      );
  }

  // Texts: whole, or shortened to no less than half, and covered by nothing.
  // In the strip on top the group's name gives way to the status.
  const group = document
    .elementFromPoint(innerWidth / 2, 9)
    ?.closest('button')
    ?.querySelector('[dir=auto]');
  // Layers that let touches through are skipped by elementsFromPoint, though they can hide a text.
  // The rule makes them count, and it comes after the controls, which have to be tried with their
  // real behaviour.
  const style = document.head.appendChild(document.createElement('style'));
  style.textContent = '* { pointer-events: auto !important }';
  const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  const seen = new Set<Element>();
  while (texts.nextNode()) {
    const node = texts.currentNode as Text;
    const owner = node.parentElement!;
    if (!node.data.trim() || /^(script|style|noscript|title)$/i.test(owner.tagName) || !isShown(owner)) continue;
    // A text may be made of several nodes. Shortening and direction are judged for the whole,
    // once, but reach and cover for each node.
    const whole = owner.closest<HTMLElement>('[dir=auto]') ?? owner;
    const text = short(whole.textContent!.replace(/\s+/g, ' ').trim());
    const isFirst = !seen.has(whole);
    seen.add(whole);

    // Of one line that ends in "…" the hidden part is wider than its box, of several it is higher.
    let [hidden, isShortened] = [0, false];
    for (const box of [whole, ...whole.querySelectorAll<HTMLElement>('*')]) {
      const look = getComputedStyle(box);
      if (look.textOverflow !== 'ellipsis') continue;
      hidden += Math.max(box.scrollWidth - box.clientWidth, 0);
      if (box.scrollHeight > box.clientHeight + SLACK && look.webkitLineClamp !== 'none')
        hidden = Math.max(hidden, (box.clientWidth * (box.scrollHeight - box.clientHeight)) / box.clientHeight);
    }
    isShortened = hidden > 1;
    const share = whole.clientWidth / (whole.clientWidth + hidden);
    if (isFirst && isShortened && share < 0.5 && whole !== group) faults.push(`shortened to ${Math.round(share * 100)} %: ${text}`);
    if (isFirst && isArabic(text) && runsFromLeft(getComputedStyle(whole))) faults.push(`runs from the left: ${text}`);

    const range = document.createRange();
    range.selectNodeContents(node);
    let [cover, problem] = [undefined as Element | undefined, ''];
    const isRead = () => {
      // The range gives a box for each line of the text. Only the first and the last are looked at
      // below.
      const lines = [...range.getClientRects()].filter(({ width }) => width > 1);
      if (!lines.length) return true;
      problem = '';
      for (const line of [lines[0], lines.at(-1)!]) {
        let { left, right, top, bottom } = line;
        for (let around: Element | null = owner; around && around !== document.body; around = around.parentElement) {
          const { overflowX, overflowY, textOverflow } = getComputedStyle(around);
          const box = around.getBoundingClientRect();
          if (
            overflowX !== 'visible' &&
            !isShortened &&
            textOverflow !== 'ellipsis' &&
            (left < box.left - SLACK || right > box.right + SLACK)
          )
            problem = 'cut';
          if (overflowY !== 'visible' && !isShortened && (top < box.top - SLACK || bottom > box.bottom + SLACK)) problem = 'cut';
          // The line shrinks to what this box lets through, so the boxes further out and the
          // screen are compared with the visible rest only. A "cut" found before stays.
          if (overflowX !== 'visible') [left, right] = [Math.max(left, box.left), Math.min(right, box.right)];
          if (overflowY !== 'visible') [top, bottom] = [Math.max(top, box.top), Math.min(bottom, box.bottom)];
        }
        if (left < -SLACK || right > innerWidth + SLACK || top < -SLACK || bottom > innerHeight + SLACK) problem = 'beside the screen';
        // Three points are probed, both ends slightly inwards, so that a cover over just one end
        // is noticed.
        const ends = [left + SLACK, (left + right) / 2, right - SLACK];
        cover = ends.map((x) => coverOf(owner, x, (top + bottom) / 2)).find(Boolean);
        if (!problem && cover) problem = `under ${describe(cover)}`;
        if (problem) return false;
      }
      return true;
    };
    if (!reach(owner, isRead)) faults.push(`${problem}: ${text}`);
  }
  // Has to go before the function returns, or the page would go on taking touches where it
  // shouldn't.
  style.remove();
  return [...new Set(faults)];
};
