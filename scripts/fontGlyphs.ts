// Writes src/icons/fontGlyphs.json: the outlines of all glyphs that the code names. Run it after naming a new one: `npx tsx scripts/fontGlyphs.ts`.
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { loadSync } from 'opentype.js';
import Path from 'svg-path-commander';

const root = join(__dirname, '..');
const fonts = join(dirname(require.resolve('@expo/vector-icons/package.json')), 'build/vendor/react-native-vector-icons');
const LIBRARIES = ['FontAwesome', 'Foundation', 'Ionicons', 'MaterialCommunityIcons'];

const files = readdirSync(join(root, 'src'), { recursive: true, encoding: 'utf8' })
  .filter((file) => /(?<!\.test)\.tsx?$/.test(file))
  .map((file) => readFileSync(join(root, 'src', file), 'utf8'));

/** Every text in a file that has to do with the library may be the name of a glyph. */
const textsWith = (library: string) => {
  // FontAwesome goes by a wider rule than the others: a file counts as soon as it mentions the
  // icon component, the name type or something like `icon=` or `iconName:`. Other libraries count
  // only where they are written out, as in `library="Ionicons"`.
  const mention = library === 'FontAwesome' ? /FontIcon|FontAwesomeName|[iI]con(Name)?[=:]/ : new RegExp(`ibrary="${library}"`);
  // Takes too much on purpose, since `tableOf` keeps only what is in the library's glyph map. A
  // name has to stand whole between quotes: one put together while the app runs is not found here.
  return new Set(files.filter((code) => mention.test(code)).flatMap((code) => code.match(/(?<=['"])[a-z\d-]+(?=['"])/g) ?? []));
};

const tableOf = (library: string) => {
  const codes = JSON.parse(readFileSync(join(fonts, `glyphmaps/${library}.json`), 'utf8')) as Record<string, number>;
  const font = loadSync(join(fonts, `Fonts/${library}.ttf`));
  const { ascender, descender, unitsPerEm } = font;
  const draw = (name: string) => {
    const glyph = font.charToGlyph(String.fromCodePoint(codes[name]));
    // At a size of `unitsPerEm` one unit of the path is one unit of the font, so rounding to whole
    // numbers costs little. The baseline lies at `ascender`, which puts the top of the line at 0
    // with y growing downwards.
    const outline = new Path(glyph.getPath(0, ascender, unitsPerEm).toPathData(0), { round: 0 }).optimize();
    // Rounding can leave vertical lines of no length: `h5v0z` becomes `h5z`. The letter has to
    // follow, so that `v0` is not cut out of a longer number.
    return { width: Math.round(glyph.advanceWidth!), outline: String(outline).replace(/v0(?=[a-zA-Z])/g, '') };
  };
  const texts = textsWith(library);
  const names = Object.keys(codes).filter((name) => texts.has(name));
  // The descender lies below the baseline and is negative: 800 and -200 make a height of 1000.
  return { em: unitsPerEm, height: ascender - descender, glyphs: Object.fromEntries(names.sort().map((name) => [name, draw(name)])) };
};

const tables = LIBRARIES.map((library) => [library, tableOf(library)] as const).filter(([, { glyphs }]) => Object.keys(glyphs).length > 0);
writeFileSync(join(root, 'src/icons/fontGlyphs.json'), `${JSON.stringify(Object.fromEntries(tables), null, 1)}\n`);
