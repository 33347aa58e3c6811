import { bindStore, type Dispatch } from '../../src/store/access';

// The app binds its store when it starts. Here it is made by the first test that needs it.
// eslint-disable-next-line @typescript-eslint/no-require-imports
const store = () => (require('../../src/root/store') as typeof import('../../src/root/store')).AppStore;
bindStore({ getState: () => store().getState(), dispatch: ((action: never) => store().dispatch(action)) as Dispatch });
