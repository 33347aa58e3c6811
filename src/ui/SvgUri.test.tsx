/*
 * Checks what SvgUri draws by rendering it and searching the resulting tree for native SVG nodes.
 * The cases cover accepted forms of markup, broken input, style sheets, sizes and entities.
 */
import { render } from '@testing-library/react-native';
import { fetchParts } from './onDemand';
import { SvgUri } from './SvgUri';

type Node = { type: string; props: Record<string, unknown>; children: (Node | string)[] | null };

/**
 * The root of the result is the View that SvgUri puts around a drawing, so it is there even when
 * nothing is drawn.
 */
const draw = (svgXmlData: string | undefined, props = {}) =>
  render(<SvgUri svgXmlData={svgXmlData} style={{ margin: 1 }} {...props} />).toJSON() as unknown as Node;

/**
 * Searches depth first, the node itself included, so matches come in document order.
 */
const find = (node: Node, type: string): Node[] => [
  ...(node.type === type ? [node] : []),
  ...(node.children ?? []).flatMap((child) => (typeof child === 'string' ? [] : find(child, type))),
];

const square = '<path d="M0 0h9v9z"/>';
const svg = (content: string, attributes = 'viewBox="0 0 10 20"') =>
  `<svg xmlns="http://www.w3.org/2000/svg" ${attributes}>${content}</svg>`;

test.each([
  ['bare markup', svg(square)],
  ['a data address', `\n  data:image/svg+xml,${svg(square)}\n`],
  ['a data address with a line break', `\n  data:image/svg+xml,\n  ${svg(`<title>t</title><!-- c -->${square}`)}`],
])('draws %s', (_name, text) => expect(find(draw(text), 'RNSVGPath')).toHaveLength(1));

// Broken markup must not throw: the styled View stays, without children.
test.each([undefined, '', 'no markup', '<svg><g></svg>', '<svg'])('draws nothing for %j', (text) => {
  const view = draw(text);
  expect(view.props.style).toEqual({ margin: 1 });
  expect(view.children).toBeNull();
});

// Markup with a style sheet uses a part that is loaded on demand. It has to be fetched first,
// because the tree is read right after rendering.
test('colours by class rules', async () => {
  await fetchParts();
  const styled = svg(`<defs><style>.a,.b{fill:none}.b{fill:#ff0000;stroke-width:3px}</style></defs><path class="b" d="M0 0h9v9z"/>`);
  const [path] = find(draw(styled), 'RNSVGPath');
  expect(path.props).toMatchObject({ fill: { payload: 0xffff0000 | 0 }, strokeWidth: '3px' });
});

// A string or number arrives as given, and undefined must not hide the 35px by 40px of the markup.
test('the given size wins over the size in the markup, and an absent one leaves it alone', () => {
  const sized = svg(square, 'width="35px" height="40px"');
  const sizeOf = (props: object) => find(draw(sized, props), 'RNSVGSvgViewAndroid')[0].props;
  expect(sizeOf({ width: '16', height: 16 })).toMatchObject({ bbWidth: '16', bbHeight: 16 });
  expect(sizeOf({ width: undefined, height: undefined })).toMatchObject({ bbWidth: '35px', bbHeight: '40px' });
});

// A second pass would turn the &amp;lt; of the input, decoded to &lt;, into a bare <. Unknown
// entities stay as written.
test('decodes entities once', () => {
  const [span] = find(draw(svg('<text x="1">A &amp;lt; &#66; &quot;c&#x22; &unknown;</text>')), 'RNSVGTSpan');
  expect(span.props.content).toBe('A &lt; B "c" &unknown;');
});
