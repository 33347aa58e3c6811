import { Fragment, memo, useDeferredValue } from 'react';
import { isAt, readRoute, ROUTES } from '../data/view/route';
import { useSelect } from '../store/hooks';
import { Shield } from '../ui/Layer';
import { NotAvailable } from '../ui/NotAvailable';
import { screenOf, type ScreenProps } from '../ui/screens';

/** Drawn anew only when the path changes, since it holds everything. */
const Page = memo(({ path, ...props }: ScreenProps & { path?: string }) => {
  const Screen = path && screenOf(path);
  if (!Screen) return <NotAvailable />;
  return (
    <Fragment key={path}>
      <Screen {...props} />
      <Shield />
    </Fragment>
  );
});
Page.displayName = 'Page';

/** The screen that has the whole app. Everything below "/command/" is the main screen's affair. */
export const Route = memo((props: ScreenProps) => {
  const path = useSelect(({ route }) => (isAt(route, ROUTES.command) ? ROUTES.command : readRoute(route).path));
  // After a log-in the main screen is drawn in slices, between which the phone can answer. Until it stands, the page before stays.
  const drawn = useDeferredValue(path);
  const isComing = path === ROUTES.command && drawn === ROUTES.loggingIn;
  return <Page {...props} path={isComing ? drawn : path} />;
});
Route.displayName = 'Route';
