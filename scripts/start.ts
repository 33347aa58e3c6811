import { buildBundle, finish } from './run';

// The server reads its own options: npm start -- --port 9000
finish(buildBundle('web').then(() => import('../server/start')));
