/** The incidents of which only groups are mine. What is written to them reaches me, too. */
export const incidentsAbove = (mine: Record<string, { incident?: string }>) => [
  ...new Set(Object.values(mine).flatMap(({ incident }) => (incident && !(incident in mine) ? incident : []))),
];
