import { serve } from '../server/start';
import { buildBundle, finish } from './run';

// The server reads its own options: npm start -- --port 9000
finish(serve(() => buildBundle('web')));
