type Word = { place: string; isPromised: boolean; isAccepted?: boolean; isReleased?: boolean };

const WORD = /w\d{4}/g;

/** Knows all that has been typed, and what has to be on the server of it. */
export const createWords = () => {
  const words = new Map<string, Word>();
  const gone = new Set<string>();
  const namedIn = (text: string) => [...new Set(text.match(WORD))].flatMap((name) => words.get(name) ?? []);

  return {
    create: (isPromised: boolean, place?: string) => {
      const name = `w${String(words.size + 1).padStart(4, '0')}`;
      words.set(name, { place: place ?? name, isPromised });
      return name;
    },
    release: (text: string) => {
      gone.add(text);
      for (const word of namedIn(text)) word.isReleased = true;
    },
    heard: ({ said, isAccepted }: { said: string; isAccepted: boolean }) => {
      for (const word of namedIn(said)) word.isAccepted = isAccepted;
    },
    /** What is missing among these records, or stands in more than one of them. */
    check: (records: string[]) => {
      const counts = new Map<string, number>();
      for (const record of records) for (const name of new Set(record.match(WORD))) counts.set(name, (counts.get(name) ?? 0) + 1);
      const isThere = (place: string) => [...words].some(([name, word]) => word.place === place && counts.has(name));
      return [...words].flatMap(([name, { place, isPromised, isAccepted, isReleased }]) => {
        const count = counts.get(name) ?? 0;
        if (isReleased || gone.has(place)) return [];
        if (count > 1) return [`${name} is there ${count} times`];
        const isDue = isAccepted ?? isPromised;
        return isDue && !isThere(place) ? [`${name} is missing`] : [];
      });
    },
  };
};
export type Words = ReturnType<typeof createWords>;
