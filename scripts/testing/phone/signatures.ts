/** What the system's side of a bridge tells apart; "any" takes everything. */
export type Kind = 'number' | 'boolean' | 'string' | 'function' | 'array' | 'object' | 'any';

export interface Parameter {
  kind: Kind;
  takesNull: boolean;
}

export interface Signature {
  parameters: Parameter[];
  /** At the end of the list some may be left out. */
  fewest: number;
}

const kindOf = (value: unknown): Kind => (Array.isArray(value) ? 'array' : (typeof value as Kind));

/** Why the bridge refuses a call; undefined when it takes it. */
export const refusal = (name: string, { parameters, fewest }: Signature, values: unknown[]) => {
  if (values.length < fewest || values.length > parameters.length)
    return `${name} takes ${[...new Set([fewest, parameters.length])].join(' to ')} parameters, not ${values.length}`;
  const wrong = values.findIndex((value, index) => {
    const { kind, takesNull } = parameters[index];
    return value === null || value === undefined ? !takesNull : kind !== 'any' && kind !== kindOf(value);
  });
  return wrong >= 0 ? `${name} wants its parameter ${wrong} to be of the type ${parameters[wrong].kind}, not ${values[wrong]}` : undefined;
};
