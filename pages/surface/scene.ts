import { doUpdate, readItem } from '../../src/data/drawings/mapCommands';
import { post } from './app';
import { itemOf, selectedRecord, type Item } from './items';
import type { Space } from './space';

const TRAIL = 'trail';

/** Everything that lies on the surface, and what of it is selected. `marked` hears when the marks of that have to be drawn anew. */
export const createScene = (space: Space, changed: () => void, marked: () => void) => {
  const items = new Map<string, Item>();
  const selected = new Set<string>();
  /** Followed by the finger, which shows them in a shape of its own until it is lifted. */
  const held = new Set<string>();

  const put = (item: Item) => {
    items.set(item.id, item);
    changed();
    if (selected.has(item.id)) marked();
  };

  /** The way grows by each new position; one that was not followed for a while begins a new piece. */
  const extendTrail = (item: Item, old?: Item) => {
    const trail = item.trail ?? old?.trail;
    if (!item.properties.trailed) return trail;
    const place = item.parts[0][0];
    const pieces = trail?.length ? trail : [[]];
    const last = old && !old.properties.trailed ? [] : pieces.at(-1)!;
    const [x, y] = last.at(-1) ?? [];
    if (x === place[0] && y === place[1]) return pieces;
    return [...(last === pieces.at(-1) ? pieces.slice(0, -1) : pieces), [...last, place]];
  };

  const switchTrail = (id: string, props: unknown[]) => {
    const item = items.get(id);
    const { trailed = false, endTrail } = readItem(props).fields;
    if (!item) return;
    const trail = endTrail && item.trail ? [...item.trail, []] : trailed ? [[item.parts[0][0]]] : undefined;
    put({ ...item, trail, properties: { ...item.properties, trailed } });
  };

  /** Whether the app has still to hear what is left of the selection. */
  let isUntold = false;
  const tellSelection = () => {
    isUntold = false;
    post({ type: 'selection', features: [...selected].flatMap((id) => (items.has(id) ? selectedRecord(space, items.get(id)!) : [])) });
  };
  /** Once, after the last of the commands that come together. */
  const tellWhatIsLeft = () => {
    isUntold = true;
    queueMicrotask(() => isUntold && tellSelection());
  };

  const remove = (id: string) => {
    if (!items.delete(id)) return;
    held.delete(id);
    changed();
    if (!selected.delete(id)) return;
    marked();
    tellWhatIsLeft();
  };

  /** Takes an item over as it is told, whether it is known or not. */
  const draw = (id: string, props: unknown[], keepsTrail: boolean) => {
    const item = itemOf(space, id, props);
    if (!item) return remove(id);
    put({ ...item, trail: extendTrail(item, keepsTrail ? items.get(id) : undefined) });
  };

  const removeLayer = (layerId: string) => {
    const gone = [...items.values()].filter(({ layer, foreign }) => foreign && layer.id === layerId);
    gone.forEach(({ id }) => items.delete(id));
    changed();
    if (gone.filter(({ id }) => selected.delete(id)).length === 0) return;
    marked();
    tellWhatIsLeft();
  };

  return {
    items,
    selected,
    held,
    put,
    remove,
    removeLayer,
    putAll: (all: Item[]) => all.forEach(put),
    /** By the id that the app knows. */
    find: (id: string, layerId?: string) =>
      layerId ? [...items.values()].find((item) => item.layer.id === layerId && (item.foreign?.id ?? item.id) === id) : items.get(id),
    touch: changed,
    create: (id: string, props: unknown[]) => draw(id, props, false),
    update: (id: string, props: unknown[]) => {
      if (readItem(props).type === TRAIL) return switchTrail(id, props);
      if (typeof props[0] !== 'string') return draw(id, props, true);
      const item = items.get(id);
      if (!item) return;
      const properties = { ...item.properties };
      doUpdate({ set: (name, value) => (properties[name] = value) }, props);
      put({ ...item, properties });
    },
    /** By a tap of the user, who is told what it has hit. */
    select: (ids: string[]) => {
      if (ids.length === 0 && selected.size === 0) return;
      selected.clear();
      ids.forEach((id) => selected.add(id));
      marked();
      tellSelection();
    },
    clearSelection: () => {
      isUntold = false;
      selected.clear();
      marked();
    },
    selectedItems: () => [...selected].flatMap((id) => items.get(id) ?? []),
  };
};

export type Scene = ReturnType<typeof createScene>;
