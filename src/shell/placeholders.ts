// What stands in for screens that have not been built yet. Each goes when its folder registers the real one.
import { ROUTES } from '../data/view/route';
import { registerScreen } from '../ui/screens';

const load = () => import('./Placeholder');

const SCREENS = {
  [ROUTES.teamList]: 'common:labels:teamList',
};
for (const [route, label] of Object.entries(SCREENS)) registerScreen(route, async () => (await load()).named(label));
