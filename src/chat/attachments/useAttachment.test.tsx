/*
 * Renders the attachment hook twice over the app's one store, with only the file system's send
 * replaced. That a file is being sent is kept in the store, so the second hook sees what the first
 * one began, and the first one's promise still finishes after its unmount.
 */
import { act, renderHook } from '@testing-library/react-native';
import { Provider } from 'react-redux';
import { createCompletion } from '../../core/task';
import { setPendingAttachment } from '../../data/chat/actions';
import type { PendingAttachment } from '../../data/chat/slices';
import { ACTION } from '../../data/files/actionRules';
import { FileSystem } from '../../data/files/fileSystem';
import { AppStore } from '../../root/store';
import type { ComposerHandle } from '../ChatComposer';
import { useAttachment } from './useAttachment';

const ALPHA = 'g1@group.h';

test('whoever leaves the chat and comes back while a stored file is being sent can neither send it twice nor keeps its text', async () => {
  // Holds the mocked send open until the test completes it, so that leaving and coming back happen
  // in between.
  const server = createCompletion<void>();
  const copy = jest.spyOn(FileSystem, 'send').mockImplementation(async (_, __, ___, ____, callbacks) => {
    await server.promise;
    callbacks?.onSuccess?.('copy');
  });
  // With the same jid and the very text that was sent, the composer itself is cleared, not the
  // stored draft.
  const composer = { jid: ALPHA, value: 'The plan', clear: () => void (composer.value = '') } as ComposerHandle;
  const shown: { current: ComposerHandle | null } = { current: composer };
  const open = () =>
    renderHook(() => useAttachment({ jid: ALPHA, broadcast: false }, shown), {
      wrapper: ({ children }) => <Provider store={AppStore}>{children}</Provider>,
    });
  // An attachment with an action takes the route through FileSystem.send; without one it would go
  // the way of uploads.
  AppStore.dispatch(
    setPendingAttachment(ALPHA, { attachmentId: '1', name: 'plan.pdf', type: 'file', action: ACTION.COPY } as PendingAttachment),
  );

  const before = open();
  let sending: Promise<void> | undefined;
  act(() => void (sending = before.result.current.send('The plan')));
  before.unmount();
  const after = open();
  expect(after.result.current).toMatchObject({ isSending: true, attachment: { name: 'plan.pdf' } });
  await act(async () => {
    server.complete();
    await sending;
  });
  expect(copy).toHaveBeenCalledTimes(1);
  expect(after.result.current).toMatchObject({ isSending: false, attachment: undefined });
  expect(composer.value).toBe('');
});
