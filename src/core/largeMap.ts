type Key = string | number;
type Piece<T> = ReadonlyMap<string, T> | undefined;

const PIECE_SIZE = 128;

/**
 * A map of tens of thousands of records, such as the files of an organisation. It never changes: an update gives a new map, and
 * copies only the pieces in which something has changed. Copying all of a plain object for one pushed file would freeze a phone.
 */
export class LargeMap<T> {
  constructor(
    private readonly pieces: readonly Piece<T>[] = [],
    /** Key → its piece, in all maps that have come from one another. So the order is that in which the keys first came. */
    private readonly places = new Map<string, number>(),
  ) {}

  get(key?: Key | null): T | undefined {
    const name = `${key}`;
    return this.pieces[this.places.get(name) ?? -1]?.get(name);
  }

  keys(): string[] {
    return this.pieces.flatMap((piece) => (piece ? [...piece.keys()] : []));
  }

  values(): T[] {
    return this.pieces.flatMap((piece) => (piece ? [...piece.values()] : []));
  }

  /** Whoever prints the state, or compares it as text, sees the records. */
  toJSON(): Record<string, T> {
    return Object.fromEntries(this.keys().map((key) => [key, this.get(key)!]));
  }

  /** Replaces each of these records by what `change` makes of it, and removes those for which it gives nothing. */
  update<K extends Key>(keys: Iterable<K>, change: (key: K, old?: T) => T | undefined): LargeMap<T> {
    const pieces = [...this.pieces];
    const copies = new Map<number, Map<string, T>>();
    for (const key of keys) {
      const name = `${key}`;
      const place = this.places.get(name) ?? Math.floor(this.places.size / PIECE_SIZE);
      this.places.set(name, place);
      let piece = copies.get(place);
      if (!piece) {
        piece = new Map(pieces[place]);
        pieces[place] = piece;
        copies.set(place, piece);
      }
      const next = change(key, piece.get(name));
      if (next === undefined) piece.delete(name);
      else piece.set(name, next);
    }
    return copies.size > 0 ? new LargeMap(pieces, this.places) : this;
  }

  with(records: Record<string, T>) {
    return this.update(Object.keys(records), (key) => records[key]);
  }

  /** The keys of all that is new, changed or gone since another map. */
  changesSince(other: LargeMap<T>): Set<string> {
    const changed = new Set<string>();
    const isRelated = other.places === this.places;
    for (let place = 0; place < Math.max(this.pieces.length, other.pieces.length); place++) {
      const [old, next] = [other.pieces[place], this.pieces[place]];
      if (isRelated && old === next) continue;
      for (const piece of [old, next]) piece?.forEach((_, key) => this.get(key) !== other.get(key) && changed.add(key));
    }
    return changed;
  }
}
