type Word = { place: string; isPromised: boolean; isAccepted?: boolean; isReleased?: boolean };

const WORD = /w\d{4}/g;

/** Knows all that has been typed, and what has to be on the server of it. */
export const createWords = () => {
  const words = new Map<string, Word>();
  const gone = new Set<string>();
  const namedIn = (text: string) => [...new Set(text.match(WORD))].flatMap((name) => words.get(name) ?? []);

  return {
    count: () => words.size,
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
    /** What is missing on the server, or stands in more than one of its records. */
    check: (records: Record<string, string>) => {
      const found = new Map([...words.keys()].map((name) => [name, [] as string[]]));
      for (const [address, text] of Object.entries(records)) for (const name of new Set(text.match(WORD))) found.get(name)?.push(address);
      const isThere = (place: string) => [...words].some(([name, word]) => word.place === place && found.get(name)!.length > 0);
      return [...words].flatMap(([name, { place, isPromised, isAccepted, isReleased }]) => {
        const addresses = found.get(name)!;
        if (isReleased || gone.has(place)) return [];
        // A map's drawings can be taken over into others. Sent twice they would be one, by their own id.
        const isCopied = place.startsWith('drawing ');
        if (addresses.length > 1 && !isCopied) return [`${name} is there ${addresses.length} times: ${addresses.join(', ')}`];
        const isDue = isAccepted ?? isPromised;
        return isDue && !isThere(place) ? [`${name} is missing`] : [];
      });
    },
  };
};
export type Words = ReturnType<typeof createWords>;
