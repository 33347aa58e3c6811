import { slice } from '../../store/slice';

type VigilanceAction = { type: 'SET_VIGILANCE_STATE'; data: { state: string | null } };

/** My lone-worker state as the server last told it. */
export const vigilance = slice<string | null, VigilanceAction>(null, {
  // A server may leave it out.
  SET_VIGILANCE_STATE: (_, { data }) => data.state ?? null,
  CLEAR_STATE: () => null,
});

export const setVigilanceState = (state: string | null): VigilanceAction => ({ type: 'SET_VIGILANCE_STATE', data: { state } });
