/*
 * Holds everything back until useAppFonts reports true, then mounts Quelm inside the store and
 * session providers.
 */
import { Provider } from 'react-redux';
import { AuthProvider } from '../session/AuthProvider';
import { useAppFonts } from '../ui/fonts';
import { Quelm } from './Quelm';
import { AppStore } from './store';

export const App = () => {
  if (!useAppFonts()) return null;
  return (
    <Provider store={AppStore}>
      <AuthProvider>
        <Quelm />
      </AuthProvider>
    </Provider>
  );
};
