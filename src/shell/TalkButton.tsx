/*
 * Starts push-to-talk when the button is pressed and stops it on release.
 */
import { PttAdapter } from '../data/pushToTalk/adapter';
import { FloatButton } from './FloatButton';

export const TalkButton = () => <FloatButton onPressIn={PttAdapter.start} onPressOut={PttAdapter.stop} />;
