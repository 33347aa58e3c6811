import OlMap from 'ol/Map';
import type Tile from 'ol/Tile';
import TileState from 'ol/TileState';
import type { Coordinate } from 'ol/coordinate';
import type TileLayer from 'ol/layer/Tile';
import { DROP } from 'ol/structs/PriorityQueue';
import { getUid } from 'ol/util';

/** The map waits for 16 tiles at a time. Of a layer above the ground it may be so many, and of all of them together. */
const OF_ONE = 3;
const OF_ALL = 6;

const isWaiting = (tile: Tile) => tile.getState() < TileState.LOADED;

/** A map whose ground comes also when a layer above it is silent, and would otherwise hold every place. */
export class GroundFirstMap extends OlMap {
  /** Tile above the ground → its layer. */
  private readonly above = new Map<Tile, string>();

  override getTilePriority(tile: Tile, layer: string, center: Coordinate, resolution: number) {
    const priority = super.getTilePriority(tile, layer, center, resolution);
    const ground = (this.getLayers().item(0) as TileLayer).getSource();
    if (!ground || layer === getUid(ground)) return priority;
    if (priority === DROP) this.above.delete(tile);
    for (const one of this.above.keys()) if (!isWaiting(one)) this.above.delete(one);
    if (priority === DROP || this.above.has(tile)) return priority;
    const ofThis = [...this.above.values()].filter((one) => one === layer).length;
    // It is offered again with the next frame, and each tile that comes brings one.
    if (ofThis >= OF_ONE || this.above.size >= OF_ALL) return DROP;
    this.above.set(tile, layer);
    return priority;
  }
}
