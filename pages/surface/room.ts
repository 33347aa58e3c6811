const ROW = 32;

/** Keeps texts from lying on one another: a place is given to the first who asks, and to who has to be seen in any case. */
export const createRoom = () => {
  const rows = new Map<number, [left: number, top: number, right: number, bottom: number][]>();
  return (left: number, top: number, right: number, bottom: number, isForced = false) => {
    const [first, last] = [Math.floor(top / ROW), Math.floor(bottom / ROW)];
    for (let row = first; row <= last && !isForced; row++) {
      for (const [l, t, r, b] of rows.get(row) ?? []) if (l < right && r > left && t < bottom && b > top) return false;
    }
    for (let row = first; row <= last; row++) {
      const taken = rows.get(row);
      if (taken) taken.push([left, top, right, bottom]);
      else rows.set(row, [[left, top, right, bottom]]);
    }
    return true;
  };
};
