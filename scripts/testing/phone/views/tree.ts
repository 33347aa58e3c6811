import type { Foreign } from '../engine';

/** A view as the app has described it. Each change makes a new one with the same tag. */
export interface View {
  tag: number;
  kind: string;
  props: Foreign;
  children: View[];
  /** What React knows it by, and events are sent to. */
  handle: Foreign;
}

export const withAll = (views: View[]): View[] => views.flatMap((view) => [view, ...withAll(view.children)]);

export const textOf = (view: View): string => (view.kind === 'RCTRawText' ? view.props.text : view.children.map(textOf).join(''));

export const isText = ({ kind }: View) => kind === 'RCTText';
export const isField = ({ kind }: View) => kind === 'AndroidTextInput';
export const labelOf = ({ props }: View): string | undefined => props.accessibilityLabel ?? undefined;
/** As it is read out: by its label, or else by its texts. */
export const nameOf = (view: View) => labelOf(view) ?? textOf(view);

const isHidden = ({ props }: View) => props.display === 'none' || props.importantForAccessibility === 'no-hide-descendants';

/** What can be seen, from the back to the front. */
export const seen = (views: View[]): View[] => views.filter((view) => !isHidden(view)).flatMap((view) => [view, ...seen(view.children)]);

/** The texts and names, each further in than the named view around it. */
export const describe = (views: View[], textOfField: (view: View) => string, indent = ''): string =>
  views
    .filter((view) => !isHidden(view))
    .map((view) => {
      if (isText(view)) return `${indent}${textOf(view)}\n`;
      if (isField(view)) return `${indent}[${nameOf(view) || view.props.placeholder || ''}: ${textOfField(view)}]\n`;
      const isPlain = /^(RCTView|RNSVG|AndroidHorizontalScrollContentView)/.test(view.kind);
      const label = labelOf(view) === undefined ? (isPlain ? '' : `(${view.kind})`) : `<${labelOf(view)}>`;
      return (label && `${indent}${label}\n`) + describe(view.children, textOfField, label ? `${indent}  ` : indent);
    })
    .join('');

const STATES = ['disabled', 'selected', 'checked', 'expanded', 'busy'];

/** What a screen reader comes by, one after the other: names with their roles and states. */
export const readOut = (views: View[]): string[] =>
  views.flatMap((view) => {
    const { accessible, accessibilityRole, role = accessibilityRole, accessibilityState = {} } = view.props;
    if (isHidden(view)) return [];
    if (!accessible && !isText(view) && !isField(view)) return readOut(view.children);
    const states = STATES.filter((state) => accessibilityState?.[state]);
    return [[nameOf(view), isField(view) ? 'field' : role, ...states].filter(Boolean).join(', ')];
  });
