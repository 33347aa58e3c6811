import { act, screen } from '@testing-library/react-native';
import { renderScreen } from '../../../scripts/testing/render';
import * as requests from '../../data/files/requests';
import { RequestError } from '../../net/request';
import { Events } from '../../platform/events';
import { Attachment } from './Attachment';

const MINUTE = 60_000;

test('a file is called unavailable only once the server has told nothing of it', async () => {
  jest.useFakeTimers();
  const info = jest.spyOn(requests, 'objectsInfo').mockRejectedValue(new RequestError('No network'));
  await renderScreen(<Attachment id="1" jid="7@object.h" attachment={{}} sent onPress={() => {}} onLongPress={() => {}} />);
  await act(() => jest.advanceTimersByTimeAsync(MINUTE));
  screen.getByText('Loading...');

  info.mockResolvedValue([]);
  Events.emit('connected', true);
  await act(() => jest.advanceTimersByTimeAsync(MINUTE));
  screen.getByText('Attachment unavailable');
});
