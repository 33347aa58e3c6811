import { createElement, memo } from 'react';
import { useSelect } from '../store/hooks';
import { NotAvailable } from '../ui/NotAvailable';
import { screenOf, type ScreenProps } from '../ui/screens';

/** Shows its screen while the current route begins with `route`. */
export const Route = memo(({ route, ...props }: ScreenProps & { route: string }) => {
  const shown = useSelect((state) => state.route.startsWith(route));
  if (!shown) return null;
  const Screen = screenOf(route);
  return Screen ? createElement(Screen, props) : <NotAvailable />;
});
Route.displayName = 'Route';
