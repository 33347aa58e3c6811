/*
 * Turns objects into files to take away: pictures as JPEGs, an object's fields as a PDF, chosen
 * nodes as a zip and a layer as a KMZ. Pictures and PDFs are made during the request and sent as
 * its answer. The two archives are stored with `keep` and fetched from an address; the KMZ's
 * address is the answer itself, while the zip is made in a task handed to `later`, whose outcome
 * is the address.
 */
import { Resvg } from '@resvg/resvg-js';
import { readFileSync } from 'node:fs';
import { strToU8, zipSync, type Zippable } from 'fflate';
import { imageSize } from 'image-size';
import { encode } from 'jpeg-js';
import { PDFDocument, StandardFonts } from 'pdf-lib';
import { drawingsOf, toKml } from '../layers';
import { mayTouch } from '../roles';
import { json, refuse, requireSession, text, type Feature } from '../routing';
import { keep, pathOf } from '../storage';
import { objectAt, objectFor } from '../tree';
import type { Jid, ObjectRecord, World } from '../world';
import { element } from '../xml';
import { later } from './tasks';

const address = (uri: string) => ({ url: `/api/objects/dl/${uri}` });

/** The files at a node and below it that the user may see, in their folders. */
const collect = (world: World, user: Jid, node: number): Zippable => {
  const object = world.placements.get(node)!;
  // A folder that the user may not see is left out with all that is in it, even what they could
  // see elsewhere.
  if (!mayTouch(world, user, object, 'view_object')) return {};
  const path = pathOf(object.uri);
  const inside = world.folders.get(node);
  // An empty list is truthy, so an empty folder is kept as such.
  if (inside) return { [object.name]: Object.assign({}, ...inside.map((child) => collect(world, user, child))) };
  return path ? { [object.name]: readFileSync(path) } : {};
};

const print = async ({ name, data }: ObjectRecord) => {
  const document = await PDFDocument.create();
  const font = await document.embedFont(StandardFonts.Helvetica);
  const page = document.addPage();
  const lines = [name, ...Object.entries((data as object) ?? {}).map(([field, value]) => `${field}: ${value}`)];
  // The name is 60 below the upper edge and each field 20 lower than the line before: the third
  // field is at 120.
  lines.forEach((line, index) => page.drawText(line, { x: 50, y: page.getHeight() - 60 - 20 * index, size: index ? 11 : 16, font }));
  return document.save();
};

/** The picture as a JPEG, with what people have drawn on it. */
const render = (world: World, object: ObjectRecord, withDrawings: boolean) => {
  const content = readFileSync(pathOf(object.uri) ?? refuse('This object has no picture'));
  const { width, height, type } = imageSize(content);
  // `imageSize` says "jpg", but the media type is called jpeg.
  const href = `data:image/${type === 'jpg' ? 'jpeg' : type};base64,${content.toString('base64')}`;
  const drawings = (withDrawings ? drawingsOf(world, object.jid) : []).map(({ name, color, places }) => {
    // Drawings count from the lower edge of a picture.
    const points = places.map(([x, y]) => [x, height - y]);
    // The name is written at the first point, so a drawing needs at least one place. In a picture
    // 600 high, the place [40, 100] becomes [40, 500].
    const [[x, y]] = points;
    return element(
      'g',
      { stroke: `#${color}`, fill: 'none', 'stroke-width': 3 },
      element('polyline', { points: points.join(' ') }),
      element('text', { x, y, fill: `#${color}`, stroke: 'none', 'font-size': 20 }, name),
    );
  });
  const drawing = element(
    'svg',
    { xmlns: 'http://www.w3.org/2000/svg', width, height },
    element('image', { href, width, height }),
    ...drawings,
  );
  // The encoder needs raw pixels that fit width and height; they do, as the SVG has the picture's
  // own size.
  return encode({ data: new Resvg(drawing.xml).render().pixels, width, height }, 85).data;
};

export const exports: Feature = {
  mount: (app, world) => {
    for (const [path, withDrawings] of [
      ['get_best_image', false],
      ['renderImage', true],
    ] as const)
      app.get(`/api/objects/${path}/:jid`, requireSession(world), async (request, response) => {
        const object = objectFor(world, response.locals.user, String(request.params.jid), 'view_object');
        response.type('image/jpeg').send(render(world, object, withDrawings));
      });
    app.get('/api/objects/snapshot', requireSession(world), async (request, response) => {
      const { jid } = json<{ jid: string }>(String(request.query.data ?? '{}'));
      const object = objectFor(world, response.locals.user, jid, 'view_object');
      response.type('application/pdf').send(Buffer.from(await print(object)));
    });
  },
  routes: {
    // The body is no form, and no JSON either, whatever its content type says.
    'POST /api/objects/bulk_export': ({ world, user, body }) => {
      const [, list = ''] = /^target_node_ids=(.*)$/.exec(body) ?? [];
      const nodes = json<number[]>(list, Array.isArray);
      const roots = new Map([...world.sets.values()].flatMap((set) => [set.rootNodeId, set.archiveNodeId].map((root) => [root, set])));
      // A forbidden node is refused now, as the answer to this request, and not later inside the
      // task. Roots are passed over: `collect` checks each of their children.
      for (const node of nodes) if (!roots.has(node)) objectAt(world, user, node, 'view_object');
      return later(world, () => {
        // A root gives its children at the top of the zip, with no folder for itself.
        const files = nodes.flatMap((node) =>
          roots.has(node) ? (world.folders.get(node) ?? []).map((child) => collect(world, user, child)) : [collect(world, user, node)],
        );
        return address(keep(zipSync(Object.assign({}, ...files)), 'files.zip'));
      });
    },
    'POST /api/objects/features_layer/export': ({ world, user, fields }) => {
      const layer = toKml(world, objectFor(world, user, text(fields, 'object_jid'), 'view_object'));
      return address(keep(zipSync({ 'doc.kml': strToU8(layer) }), 'layer.kmz'));
    },
  },
};
