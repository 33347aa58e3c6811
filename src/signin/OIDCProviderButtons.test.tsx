import type { OpenIDProvider } from '../session/sessionApi';
import { matchClients } from './OIDCProviderButtons';

test.each([
  ['', true],
  ['com\\.quelmira', true],
  ['\\|harbour\\.test$', true],
  ['^com\\.quelmira\\|harbour\\.test$', true],
  ['Harbour', false],
  ['^harbour', false],
  ['(', false],
])('a client for "%s" is offered: %s', (display, isOffered) => {
  const provider = { id: 'a', clients: [{ id: '1', display }] } as OpenIDProvider;
  expect(matchClients([provider], 'com.quelmira|harbour.test')).toHaveLength(Number(isOffered));
});
