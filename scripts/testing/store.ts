import { bindStore, type Dispatch } from '../../src/store/access';

type AppStore = typeof import('../../src/root/store').AppStore;
let made: AppStore | undefined;

// The app binds its store when it starts. Here it is made by the first test that needs it. It is kept: a push or a timer that comes
// after the last test would find no modules any more, and end the whole worker.
// eslint-disable-next-line @typescript-eslint/no-require-imports
const store = () => (made ??= (require('../../src/root/store') as typeof import('../../src/root/store')).AppStore);
bindStore({ getState: () => store().getState(), dispatch: ((action: never) => store().dispatch(action)) as Dispatch });
