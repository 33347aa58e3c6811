import { ServerRegistry } from '../../net/servers';
import { slice } from '../../store/slice';

type LanguageAction = { type: 'LANGUAGE/SET_LANGUAGE'; payload: { language: string } };

/** It belongs to the device, so it outlives a log-out. */
export const language = slice<string, LanguageAction>('', { 'LANGUAGE/SET_LANGUAGE': (_, { payload }) => payload.language });

/** Also keeps the choice on the device. */
export const setLanguage = (code: string): LanguageAction => {
  ServerRegistry.setLanguage(code);
  return { type: 'LANGUAGE/SET_LANGUAGE', payload: { language: code } };
};
