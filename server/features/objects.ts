import express from 'express';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { imageSize } from 'image-size';
import { readLayerFile } from '../layerFiles';
import { mayTouch } from '../roles';
import { isTexts, json, refuse, requireSession, text, type Call, type Feature } from '../routing';
import { FOLDERS, pathOf } from '../storage';
import { change, copied, isDeleted, move, objectAt, objectFor, openFolder, pushObject, remove, specialFolder, spread } from '../tree';
import { createObject, nameOf, place, type ObjectFields, type ObjectRecord, type World } from '../world';
import { firstIn, parse } from '../xml';
import { wake } from '../sets';
import { newReport } from './reports';

const WHITEBOARD = 'application/x-vnd.ostrevan.wb';
const LAYER = 'application/x-vnd.ostrevan.featureslayer';

const node = ({ fields }: Call, name: string) => Number(text(fields, name));

/** Of a picture that people can draw on, everybody gets to know the size. */
const pictureOf = (uri: string) => {
  const path = pathOf(uri) ?? refuse('There is no such picture');
  const { width, height } = imageSize(readFileSync(path));
  return { uri, thumbnail: uri, width, height };
};

/** What the type of a published object adds to it. */
const readPayload = (item: NonNullable<ReturnType<typeof parse>>, type: string): Record<string, unknown> => {
  const own = (name: string) => firstIn(item, name)?.textContent || undefined;
  const record = (name: string) => json<Record<string, any>>(own(name) ?? '{}');
  const uri = own('uri');
  switch (type) {
    case WHITEBOARD:
      return uri ? pictureOf(uri) : {};
    case LAYER: {
      const { uri: file = uri, file_format: format, wb_jid } = record('fl');
      const source = file ? readLayerFile(file).source : format;
      return { uri: file, featureslayerobject_data: { geojson_data_source: source, whiteboard: wb_jid } };
    }
    case 'application/x-vnd.ostrevan.bm': {
      const { url, ...link } = record('bm');
      return { bookmark_url: url, ...link };
    }
    case 'application/x-vnd.ostrevan.gms':
      return { gms_data: record('gms') };
    case 'application/x-vnd.ostrevan.sr':
      return newReport(json(own('sr') ?? ''));
    case 'application/x-vnd.ostrevan.tl':
      return { data: record('tl') };
    default:
      if (uri && !pathOf(uri)) refuse('There is no such file');
      return { uri };
  }
};

const readItem = (source: string): ObjectFields => {
  const item = parse(source);
  const object = item && firstIn(item, 'object');
  const own = (name: string) => (object && firstIn(object, name)?.textContent) || undefined;
  const [name, type = ''] = [own('name'), own('type')];
  if (!item || !name) return refuse('This object has no name');
  const place = own('latitude') && {
    latitude: Number(own('latitude')),
    longitude: Number(own('longitude')),
    mappable: own('mappable') === 'True',
  };
  return { name, type, ...readPayload(item, type), ...(place || {}) };
};

/** The folder that a client names: by its number, by what it is, or not at all. */
const wantedFolder = ({ world, user, fields }: Call) => {
  const set = world.sets.get(text(fields, 'set')) ?? refuse('There is no such set');
  const root = (fields.get('container') === 'archive' ? set.archiveNodeId : set.rootNodeId) ?? refuse('This set has no such files');
  const wanted = fields.get('node');
  return openFolder(world, user, wanted === 'inbox' ? specialFolder(world, root, 'is_inbox') : Number(wanted || root));
};

const publish = (call: Call) => {
  const { world, user, session, fields } = call;
  const folder = wantedFolder(call);
  const source = text(fields, 'item');
  const shared = /^<item id="object:([^"]+)"/.exec(source)?.[1];
  const object = shared
    ? objectFor(world, user, shared, 'share_object')
    : createObject(world, readItem(source), `${user}/${session.resource}`);
  const placed = place(world, object, text(fields, 'set'), folder);
  pushObject(world, object);
  wake(world, text(fields, 'set'), user, 'file');
  return { result: [`${placed}@${world.domain}`], result2: [{ json: object }] };
};

const items = ({ fields }: Call) => json<string[]>(text(fields, 'items'), isTexts);
/** The place where an object lies with its owner. */
const home = ({ nodes, shared_by_info }: ObjectRecord) => nodes.find(({ owner }) => owner === shared_by_info.object_owner) ?? nodes[0];

const binOf = (world: World, object: ObjectRecord) => specialFolder(world, home(object).tree_path.at(-1)!, 'is_recycle_bin');

const unprotected = (object: ObjectRecord) =>
  object.protected || object.is_recycle_bin || object.is_inbox ? refuse(`${object.name} has to stay`) : object;

const share = ({ world, user, fields }: Call) => {
  const object = objectFor(world, user, text(fields, 'object_jid'), 'share_object');
  const [receiver, role] = [text(fields, 'share_to_jid'), text(fields, 'sharing_type')];
  if (object.shared_with.some((one) => one.shared_with === receiver))
    refuse(`${object.name} is shared with ${nameOf(world, receiver)} already`);
  const set = world.sets.get(receiver) ?? refuse('There is no such recipient');
  const folder = Number(fields.get('destination_node_id') || specialFolder(world, set.rootNodeId!, 'is_inbox'));
  object.shared_by_info = { object_owner: home(object).owner };
  object.shared_with.push({ type: set.type, shared_with: receiver, role, name: nameOf(world, receiver) });
  spread(world, home(object).nodeId, folder, (one) => one);
};

export const objects: Feature = {
  mount: (app, world) => {
    // What somebody has stored never runs as a page of this origin.
    app.use('/api/objects/dl', requireSession(world), (_request, response, next) => {
      response.set('Content-Security-Policy', 'sandbox');
      next();
    });
    for (const folder of FOLDERS()) app.use('/api/objects/dl', express.static(folder, { index: false }));
    // The harbour camera stands outside, for everybody to look through.
    app.get('/camera', (_request, response) => response.sendFile(join(__dirname, '..', 'files', 'f', 'quay.png')));
  },
  routes: {
    'GET /api/objects/get_info': ({ world, user, fields }) => ({
      result: fields.getAll('object_jid').flatMap((jid) => {
        const object = world.objects.get(jid);
        return object && mayTouch(world, user, object, 'view_object') ? [object] : [];
      }),
    }),

    'POST /api/objects/publish': publish,

    'POST /api/objects/copy': (call) => {
      const { world, user } = call;
      const source = node(call, 'source_node_id');
      objectAt(world, user, source, 'copy_object');
      return { object_jid: spread(world, source, openFolder(world, user, node(call, 'target_node_id')), copied(world, user)).jid };
    },
    'POST /api/objects/duplicate': (call) => {
      const { world, user } = call;
      const source = node(call, 'nodeId');
      const { nodes } = objectAt(world, user, source, 'copy_object');
      const folder = nodes.find(({ nodeId }) => nodeId === source)!.parentNodeId;
      const copy = spread(world, source, openFolder(world, user, folder), copied(world, user));
      change(world, copy, user, { name: `Copy of ${copy.name}` });
    },
    'POST /api/objects/move': (call) => {
      const { world, user } = call;
      const source = node(call, 'source_node_id');
      unprotected(objectAt(world, user, source, 'move_object'));
      move(world, source, openFolder(world, user, node(call, 'target_node_id')));
    },

    'POST /api/objects/share': share,
    'POST /api/objects/permissions': ({ world, user, fields }) => {
      const object = objectFor(world, user, text(fields, 'object_jid'), 'share_object');
      const entry =
        object.shared_with.find((one) => one.shared_with === text(fields, 'target_jid')) ?? refuse('It is not shared with them');
      entry.role = text(fields, 'sharing_type');
      change(world, object, user, {});
    },
    'POST /api/objects/unshare': ({ world, user, fields }) => {
      const object = objectFor(world, user, text(fields, 'object_jid'), 'break_share');
      const target = text(fields, 'unshare_target_jid');
      object.shared_with = object.shared_with.filter((one) => one.shared_with !== target);
      if (object.shared_with.length === 0) object.shared_by_info = {};
      for (const { nodeId, owner } of object.nodes.slice()) if (owner === target) remove(world, nodeId);
      change(world, object, user, {});
    },
    'POST /api/objects/clearance': ({ world, user, fields }) => {
      const object = objectFor(world, user, text(fields, 'object_jid'), 'change_object');
      const level = Number(text(fields, 'clearance_level'));
      if (level > Number(world.sets.get(user)!.clearance_level ?? 0)) refuse('Your own clearance is lower');
      change(world, object, user, { min_required_clearance_level: level });
    },

    'POST /api/objects/delete': (call) => {
      const { world, user, fields } = call;
      const isFinal = fields.get('true_delete') === '1';
      const found = items(call).map((jid) => unprotected(objectFor(world, user, jid, isFinal ? 'hard_delete_object' : 'delete_object')));
      for (const object of found) {
        if (isFinal) object.nodes.slice().forEach(({ nodeId }) => remove(world, nodeId));
        else {
          const { nodeId, parentNodeId } = home(object);
          world.deletedFrom.set(nodeId, parentNodeId);
          move(world, nodeId, binOf(world, object));
        }
      }
    },
    'POST /api/objects/restore': (call) => {
      const { world, user } = call;
      for (const object of items(call).map((jid) => objectFor(world, user, jid, 'restore_object'))) {
        const { nodeId, tree_path } = home(object);
        if (!isDeleted(world, nodeId)) refuse(`${object.name} is not deleted`);
        const before = world.deletedFrom.get(nodeId) ?? 0;
        // Its folder may be gone by now.
        move(world, nodeId, world.placements.has(before) && !isDeleted(world, before) ? before : tree_path.at(-1)!);
      }
    },
    'POST /api/objects/meta': ({ world, user, fields }) => {
      const object = objectFor(world, user, text(fields, 'target'), 'change_object');
      const { name = object.name, mappable = object.mappable, latitude, longitude } = json<Record<string, any>>(text(fields, 'data'));
      const place = latitude === undefined ? {} : { latitude, longitude };
      change(world, object, user, { name, mappable: mappable === true || mappable === 'True', ...place });
    },
    'POST /api/objects/bookmark/update': ({ world, user, fields }) => {
      const object = objectFor(world, user, text(fields, 'target_jid'), 'change_object');
      const link = {
        bookmark_url: text(fields, 'bookmark_url'),
        sub_type: text(fields, 'sub_type'),
        params: json(fields.get('params') ?? '{}'),
      };
      change(world, object, user, { name: text(fields, 'name'), ...link });
    },
  },
};
