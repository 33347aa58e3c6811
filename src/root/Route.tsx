import { createElement, memo } from 'react';
import { isAt, readRoute, ROUTES } from '../data/view/route';
import { useSelect } from '../store/hooks';
import { NotAvailable } from '../ui/NotAvailable';
import { screenOf, type ScreenProps } from '../ui/screens';

/** The screen that has the whole app. Everything below "/command/" is the main screen's affair. */
export const Route = memo((props: ScreenProps) => {
  const path = useSelect(({ route }) => (isAt(route, ROUTES.command) ? ROUTES.command : readRoute(route).path));
  const Screen = path && screenOf(path);
  return Screen ? createElement(Screen, { key: path, ...props }) : <NotAvailable />;
});
Route.displayName = 'Route';
