/*
 * Finds where a file may be moved, and moves or copies it. rootsFor and isTarget both rest on
 * canMoveTo; moveTo and copyTo do not check it themselves, so callers must ask first.
 */
import { ACTION, getActions } from '../data/files/actionRules';
import { FOLDER } from '../data/files/objectTypes';
import { copyOnce } from '../data/files/published';
import { moveObject } from '../data/files/requests';
import { indexedObjects } from '../data/files/selectors';
import type { NodeId } from '../data/files/types';
import { whilePlacing } from '../data/news/files';
import { setByJid } from '../data/sets/selectors';
import { attempt } from '../data/transfers/failure';
import { state } from '../store/access';
import type { Row } from './folder';
import { spacesOf } from './spaces';

const MOVE = new Set([ACTION.MOVE]);

/** No folder can lie in itself. */
const isWithin = (file: Row, folder: NodeId) => !!indexedObjects(state()).nodeId.get(folder)?.tree_path.includes(file.nodeId);

/**
 * For file 2 and a folder with tree_path [5, 2, 1] the move is refused before the rules are asked.
 * A folder not in the index passes this first test.
 */
const canMoveTo = (file: Row, setJid: string, folder: NodeId) =>
  !isWithin(file, folder) && !!getActions(file, setJid, folder, MOVE)[ACTION.MOVE];

export const rootsFor = (file: Row) => spacesOf(state()).flatMap(({ set, nodeId }) => (canMoveTo(file, set.jid, nodeId) ? nodeId : []));

export const isTarget = (file: Row, folder: Row) => folder.type === FOLDER && canMoveTo(file, folder.owner, folder.nodeId);

export const moveTo = (file: Row, folder: NodeId) => attempt(() => whilePlacing(file.jid, () => moveObject(file.nodeId, folder)));

export const copyTo = (file: Row, setJid: string) =>
  attempt(async () => {
    const folder = setByJid(state(), setJid)?.rootNodeId;
    // A set that is unknown or has no root folder ends here without a copy or an error.
    if (folder) await copyOnce(file.nodeId, setJid, folder);
  });
