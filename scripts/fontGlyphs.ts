// Writes src/icons/fontGlyphs.ts: the outlines of all glyphs that the code names. Run it after naming a new one: `npx tsx scripts/fontGlyphs.ts`.
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { loadSync } from 'opentype.js';
import Path from 'svg-path-commander';

const root = join(__dirname, '..');
const fonts = join(dirname(require.resolve('@expo/vector-icons/package.json')), 'build/vendor/react-native-vector-icons');
const LIBRARIES = ['FontAwesome', 'Foundation', 'Ionicons', 'MaterialCommunityIcons'];

const files = readdirSync(join(root, 'src'), { recursive: true, encoding: 'utf8' })
  .filter((file) => /(?<!\.test)\.tsx?$/.test(file) && !file.endsWith('fontGlyphs.ts'))
  .map((file) => readFileSync(join(root, 'src', file), 'utf8'));

/** Every text in a file that has to do with the library may be the name of a glyph. */
const textsWith = (library: string) => {
  const mention = library === 'FontAwesome' ? /FontIcon|FontAwesomeName|[iI]con(Name)?[=:]/ : new RegExp(`ibrary="${library}"`);
  return new Set(files.filter((code) => mention.test(code)).flatMap((code) => code.match(/(?<=['"])[a-z\d-]+(?=['"])/g) ?? []));
};

const tableOf = (library: string) => {
  const codes = JSON.parse(readFileSync(join(fonts, `glyphmaps/${library}.json`), 'utf8')) as Record<string, number>;
  const font = loadSync(join(fonts, `Fonts/${library}.ttf`));
  const { ascender, descender, unitsPerEm } = font;
  const line = (name: string) => {
    const glyph = font.charToGlyph(String.fromCodePoint(codes[name]));
    const outline = new Path(glyph.getPath(0, ascender, unitsPerEm).toPathData(0), { round: 0 }).optimize();
    return `    '${name}': [${Math.round(glyph.advanceWidth!)}, '${String(outline).replace(/v0(?=[a-zA-Z])/g, '')}'],\n`;
  };
  const texts = textsWith(library);
  const names = Object.keys(codes).filter((name) => texts.has(name));
  if (names.length === 0) return '';
  return `  ${library}: {\n    em: ${unitsPerEm}, height: ${ascender - descender},\n    glyphs: {\n${names.sort().map(line).join('')}    },\n  },\n`;
};

const head = `// Written by scripts/fontGlyphs.ts, do not edit.
// Outlines of Font Awesome 4 (Dave Gandy, SIL OFL 1.1), Foundation Icons (ZURB, MIT), Ionicons (MIT) and Material Design Icons (Apache 2.0).
`;
writeFileSync(
  join(root, 'src/icons/fontGlyphs.ts'),
  `${head}\n/** Of each icon font the size that counts as one, the height of a line, and of each glyph its width and its path. */\nexport const fontGlyphs = {\n${LIBRARIES.map(tableOf).join('')}} as const;\n`,
);
