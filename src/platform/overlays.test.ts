/*
 * Sets the clock by hand to check which notices `notify` leaves in the list.
 */
import { notify, toasts } from './overlays';

test('a failure stays beside what comes before anybody can have read it, and nothing else does', () => {
  const clock = jest.spyOn(Date, 'now');
  const seen = (...notices: [at: number, text: string, isFailure?: boolean][]) => {
    for (const [at, text, isFailure] of notices) {
      clock.mockReturnValue(at);
      notify(text, isFailure);
    }
    return toasts.entries().map(({ value }) => value);
  };
  // At 300 the failure is 290 ms old, less than the 1500 it is kept for; "Sending" was none and
  // goes.
  expect(seen([0, 'Sending'], [10, 'Not sent', true], [300, 'You have been removed'])).toEqual(['Not sent', 'You have been removed']);
  // After 3000 ms it counts as read.
  expect(seen([4000, 'Not saved', true], [7000, 'Saved'])).toEqual(['Saved']);
});
