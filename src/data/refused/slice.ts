import { slice } from '../../store/slice';

/** Something that the server did not take and that waits for its writer to decide. */
export type Refused = {
  /** Of its row in the queue. */
  id: number;
  kind: 'file' | 'report' | 'message';
  /** Its name, or what was written. */
  text: string;
  /** Why, or "" when the server did not say. */
  reason: string;
  /** For whom a message was, by name. */
  to?: string;
  /** There is something that can lie in a folder. */
  canKeep: boolean;
};

type RefusedAction = { type: 'SET_REFUSED'; refused: Refused[] };

export const refused = slice<Refused[], RefusedAction>([], { SET_REFUSED: (_, action) => action.refused, CLEAR_STATE: () => [] });
