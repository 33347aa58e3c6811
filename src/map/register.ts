/*
 * Registers the map and image whiteboard screens. Each loader waits for its page's script before
 * it imports the component, so a failed fetch fails the screen too.
 */
import { ROUTES } from '../data/view/route';
import { registerScreen } from '../ui/screens';
import { fetchPage } from './pages';
import './bars/register';
import './windows/register';

registerScreen(ROUTES.maps, async () => {
  await fetchPage('map');
  return (await import('./MapTab')).MapTab;
});
registerScreen(ROUTES.imageWhiteboard, async () => {
  await fetchPage('whiteboard');
  return (await import('./ImageWhiteBoard')).ImageWhiteBoard;
});
