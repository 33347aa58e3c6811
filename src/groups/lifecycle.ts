import { slice } from '../app/store/slice';

export const lifecycle = slice<any>({ pendingActions: [] }, { CLEAR_STATE: () => ({ pendingActions: [] }) });
