/*
 * Publishes, copies, moves, shares, classifies and deletes the objects in the folder trees of
 * sets, and serves their stored files. A handler first gets its object through objectFor or
 * objectAt, naming the right that the action needs, and then leaves the change to the functions of
 * the tree and of sharing. Publishing takes the longest path: the folder is chosen, the item's XML
 * is read into fields or an existing object is found, and the result is placed, pushed and spread.
 * Files are served by address, after a look at the objects that refer to it.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { imageSize } from 'image-size';
import { readLayerFile } from '../layerFiles';
import { isTexts, json, refuse, requireSession, text, type Call, type Feature } from '../routing';
import { pathOf } from '../storage';
import { changeLoan, discard, endLoan, lend, restore, spreadResource } from '../sharing';
import { change, classify, copied, move, objectAt, objectFor, openFolder, pushObject, remove, specialFolder, spread } from '../tree';
import { createObject, nameOf, place, type Jid, type ObjectFields, type ObjectRecord, type World } from '../world';
import { firstIn, parse } from '../xml';
import { wake } from '../sets';
import { mayOpen } from './chat';
import { newReport } from './reports';

const WHITEBOARD = 'application/x-vnd.ostrevan.wb';
const LAYER = 'application/x-vnd.ostrevan.featureslayer';

const node = ({ fields }: Call, name: string) => Number(text(fields, name));

/** Of a picture that people can draw on, everybody gets to know the size. */
const pictureOf = (uri: string) => {
  // The file is read at once and synchronously, because the size comes from its content and not
  // from the client.
  const path = pathOf(uri) ?? refuse('There is no such picture');
  const { width, height } = imageSize(readFileSync(path));
  return { uri, thumbnail: uri, width, height };
};

/** What the type of a published object adds to it. */
const readPayload = (item: NonNullable<ReturnType<typeof parse>>, type: string): Record<string, unknown> => {
  // Empty elements count as missing: their text '' becomes undefined, so that record falls back to
  // '{}' for them too.
  const own = (name: string) => firstIn(item, name)?.textContent || undefined;
  const record = (name: string) => json<Record<string, any>>(own(name) ?? '{}');
  const uri = own('uri');
  switch (type) {
    case WHITEBOARD:
      return uri ? pictureOf(uri) : {};
    case LAYER: {
      // The file named in the layer's own record wins over the item's uri. With a file, the source
      // is read from that file; without one, the client's file_format stands. The whiteboard named
      // here is the map that keepDrawings copies from.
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
      // An object without a uri is accepted here; one with a uri has to point to a stored file.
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
  // The test is on the text, so a latitude of "0" still counts as a place. Without a latitude this
  // is undefined, and the return below adds no place fields at all.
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
  // A set can lack either tree, so the root is checked before any folder is looked for in it.
  const root = (fields.get('container') === 'archive' ? set.archiveNodeId : set.rootNodeId) ?? refuse('This set has no such files');
  const wanted = fields.get('node');
  // A missing or empty node means the root, "inbox" the special folder below that root, and "17"
  // the node 17. All three pass through openFolder with the user.
  return openFolder(world, user, wanted === 'inbox' ? specialFolder(world, root, 'is_inbox') : Number(wanted || root));
};

/** A layer that is made from a map keeps what is drawn there now. */
const keepDrawings = ({ world, user }: Call, { jid, featureslayerobject_data }: ObjectRecord) => {
  const source = featureslayerobject_data as { whiteboard?: Jid } | undefined;
  if (!source?.whiteboard) return;
  // Drawings are copied only from a board that the user may view. The new Map has its own list of
  // entries, so what is added to the board later does not appear in the layer; a board without
  // drawings gives an empty one. Afterwards the layer names itself as its whiteboard, and so
  // points to its own copy.
  const board = objectFor(world, user, source.whiteboard, 'view_object');
  world.drawings.set(jid, new Map(world.drawings.get(board.jid)));
  source.whiteboard = jid;
};

const publish = (call: Call) => {
  const { world, user, session, fields } = call;
  const folder = wantedFolder(call);
  const source = text(fields, 'item');
  // An item that starts with an id such as "object:abc" stands for the existing object abc, which
  // is placed once more and needs the right to share it. Anything else is read as a new object,
  // whose creator is recorded with the device.
  const shared = /^<item id="object:([^"]+)"/.exec(source)?.[1];
  const object = shared
    ? objectFor(world, user, shared, 'share_object')
    : createObject(world, readItem(source), `${user}/${session.resource}`);
  // This has to come before the push, since it changes the object's data, which clients and the
  // reply below are to get in its final form.
  if (!shared) keepDrawings(call, object);
  const placed = place(world, object, text(fields, 'set'), folder);
  pushObject(world, object);
  spreadResource(world, object, folder);
  wake(world, text(fields, 'set'), user, 'file');
  return { result: [`${placed}@${world.domain}`], result2: [{ json: object }] };
};

const items = ({ fields }: Call) => json<string[]>(text(fields, 'items'), isTexts);
/**
 * Gives the object back, so that it can be wrapped around a lookup and refuse before anything is
 * changed.
 */
const unprotected = (object: ObjectRecord) =>
  object.protected || object.is_recycle_bin || object.is_inbox ? refuse(`${object.name} has to stay`) : object;

const share = ({ world, user, fields }: Call) => {
  const object = objectFor(world, user, text(fields, 'object_jid'), 'share_object');
  const [receiver, role] = [text(fields, 'share_to_jid'), text(fields, 'sharing_type')];
  // A second loan to the same receiver is refused; another role for an existing one goes through
  // the permissions route.
  if (object.shared_with.some((one) => one.shared_with === receiver))
    refuse(`${object.name} is shared with ${nameOf(world, receiver)} already`);
  const set = world.sets.get(receiver) ?? refuse('There is no such recipient');
  // Without a destination, the object lands in the receiver's inbox.
  lend(world, object, set, role, Number(fields.get('destination_node_id') || specialFolder(world, set.rootNodeId!, 'is_inbox')));
};

/** Copies can have the same address. One that belongs to no object, such as an export's or a form's, is open to everybody. */
const mayLoad = (world: World, user: Jid, address: string) => {
  // Fields are stored as they come.
  const isAt = ({ uri, thumbnail, files }: ObjectRecord) =>
    uri === address || thumbnail === address || (Array.isArray(files) && files.some((file) => file?.uri === address));
  const found = [...world.objects.values()].filter(isAt);
  return found.length === 0 || found.some((object) => mayOpen(world, user, object));
};

export const objects: Feature = {
  mount: (app, world) => {
    app.get('/api/objects/dl/*path', requireSession(world), (request, response, next) => {
      // The wildcard can arrive as a list of segments: ['a', 'b.png'] becomes 'a/b.png'. A single
      // string passes through unchanged.
      const address = [request.params.path].flat().join('/');
      const path = pathOf(address);
      // A missing file and a forbidden one both fall through to the next handler, so this route
      // answers them alike.
      if (!path || !mayLoad(world, response.locals.user, address)) return next();
      // What somebody has stored never runs as a page of this origin.
      response.set('Content-Security-Policy', 'sandbox').sendFile(path, { dotfiles: 'allow' });
    });
    // The harbour camera stands outside, for everybody to look through.
    app.get('/camera', (_request, response) => response.sendFile(join(__dirname, '..', 'files', 'f', 'quay.png')));
  },
  routes: {
    'GET /api/objects/get_info': ({ world, user, fields }) => ({
      result: fields.getAll('object_jid').flatMap((jid) => {
        // Unknown objects and those that the user may not open are left out without an error, so
        // the result can be shorter than the list asked for.
        const object = world.objects.get(jid);
        return object && mayOpen(world, user, object) ? [object] : [];
      }),
    }),

    'POST /api/objects/publish': publish,

    'POST /api/objects/copy': (call) => {
      const { world, user } = call;
      const source = node(call, 'source_node_id');
      objectAt(world, user, source, 'copy_object');
      const folder = openFolder(world, user, node(call, 'target_node_id'));
      const copy = spread(world, source, folder, copied(world, user));
      spreadResource(world, copy, folder);
      return { object_jid: copy.jid };
    },
    'POST /api/objects/duplicate': (call) => {
      const { world, user } = call;
      const source = node(call, 'nodeId');
      const { nodes } = objectAt(world, user, source, 'copy_object');
      // An object can lie in several folders. The copy belongs beside the node that was named, so
      // the parent is taken from that entry and not from the first.
      const folder = nodes.find(({ nodeId }) => nodeId === source)!.parentNodeId;
      const copy = spread(world, source, openFolder(world, user, folder), copied(world, user));
      spreadResource(world, copy, folder);
      change(world, copy, user, { name: `Copy of ${copy.name}` });
    },
    'POST /api/objects/move': (call) => {
      const { world, user } = call;
      const source = node(call, 'source_node_id');
      // The object is kept from before the move, because spreadResource needs it together with its
      // new folder.
      const object = unprotected(objectAt(world, user, source, 'move_object'));
      const folder = openFolder(world, user, node(call, 'target_node_id'));
      move(world, source, folder);
      spreadResource(world, object, folder);
    },

    'POST /api/objects/share': share,
    'POST /api/objects/permissions': ({ world, user, fields }) => {
      const object = objectFor(world, user, text(fields, 'object_jid'), 'share_object');
      changeLoan(world, object, text(fields, 'target_jid'), text(fields, 'sharing_type'));
    },
    'POST /api/objects/unshare': ({ world, user, fields }) => {
      const object = objectFor(world, user, text(fields, 'object_jid'), 'break_share');
      endLoan(world, object, text(fields, 'unshare_target_jid'));
    },
    'POST /api/objects/clearance': ({ world, user, fields }) => {
      const object = objectFor(world, user, text(fields, 'object_jid'), 'change_object');
      const level = Number(text(fields, 'clearance_level'));
      // A user without a clearance counts as 0. With a clearance of 2, level 2 can be given and
      // level 3 is refused.
      if (level > Number(world.sets.get(user)!.clearance_level ?? 0)) refuse('Your own clearance is lower');
      classify(world, object, user, level);
    },

    'POST /api/objects/delete': (call) => {
      const { world, user, fields } = call;
      const isFinal = fields.get('true_delete') === '1';
      // All objects are looked up and checked before the first is deleted, so one refusal leaves
      // the whole list untouched. A final deletion asks for a right of its own.
      const found = items(call).map((jid) => unprotected(objectFor(world, user, jid, isFinal ? 'hard_delete_object' : 'delete_object')));
      for (const object of found) {
        // Walks over a copy of the list, so that a removal which shortens object.nodes cannot make
        // the loop skip an entry.
        if (isFinal) object.nodes.slice().forEach(({ nodeId }) => remove(world, nodeId));
        else discard(world, object);
      }
    },
    'POST /api/objects/restore': (call) => {
      const { world, user } = call;
      for (const object of items(call).map((jid) => objectFor(world, user, jid, 'restore_object'))) restore(world, object);
    },
    'POST /api/objects/meta': ({ world, user, fields }) => {
      const object = objectFor(world, user, text(fields, 'target'), 'change_object');
      // Fields that the client leaves out keep their present values. The flag may come as true or
      // as 'True'; other values switch it off.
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
