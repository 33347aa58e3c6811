/*
 * Presses its way through the language screen with the direction and the restart mocked. Both
 * mocks write to one log, so the last comparison checks their order as well as their values.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { renderScreen } from '../../../scripts/testing/render';
import { Config } from '../../core/deviceConfig';
import { setLanguage } from '../../data/account/language';
import { i18n } from '../../i18n';
import * as direction from '../../platform/direction';
import { UtilsModule } from '../../platform/utils';
import { dispatch } from '../../store/access';
import { LanguageScreen } from './LanguageScreen';

test('a language applies at once; one that runs the other way first asks, and is kept before the interface starts anew', async () => {
  const log: string[] = [];
  jest.spyOn(direction, 'isRightToLeft').mockReturnValue(false);
  jest.spyOn(direction, 'setRightToLeft').mockImplementation(async (on) => void log.push(`from the right: ${on}`));
  // Reads the stored language at the moment of the restart: `anew in ar` shows that the choice had
  // been written by then, not just at some later time.
  jest.spyOn(UtilsModule, 'recreateUI').mockImplementation(async () => void log.push(`anew in ${await Config.get('language')}`));
  dispatch(setLanguage('en'));
  renderScreen(<LanguageScreen onClose={() => {}} />);
  const choose = (name: RegExp) => fireEvent.press(screen.getByRole('button', { name }));

  // The buttons pressed further down are sought by their German names, so the German texts have to
  // be there first.
  choose(/Deutsch/);
  await waitFor(() => expect(i18n.t('common:actions:cancel')).toBe('Abbrechen'));
  choose(/العربية/);
  choose(/^Abbrechen$/);
  expect([i18n.language, log]).toEqual(['de', []]);
  choose(/العربية/);
  choose(/^Bestätigen Sie$/);
  await waitFor(() => expect(log).toEqual(['from the right: true', 'anew in ar']));
  // Puts the shared i18n instance back to English, as the test leaves it in Arabic.
  await act(() => i18n.changeLanguage('en'));
});
