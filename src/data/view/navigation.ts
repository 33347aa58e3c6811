import { CrashReporter } from '../../platform/crash';
import { dispatch, state, type Thunk } from '../../store/access';

let prepare: (uri: string) => Thunk = () => () => {};

/** For what a screen shows: it comes with the session, since before a log-in there is no data. */
export const prepareRoutesBy = (given: typeof prepare) => {
  prepare = given;
};

/** Does the data work that the target needs, then remembers the present route and goes there. */
export const setRoute =
  (uri: string): Thunk<true> =>
  (dispatch, getState) => {
    const { route } = getState();
    dispatch(prepare(uri));
    dispatch({ type: 'SET_PREVIOUS_ROUTE', route });
    CrashReporter.breadcrumb('Setting route', { uri });
    dispatch({ type: 'SET_ROUTE', route: uri });
    return true;
  };

/** To the screen from which this one was opened. */
export const goBack = () => void dispatch(setRoute(state().previousRoute));
