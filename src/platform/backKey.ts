/*
 * Lets the registered handlers answer the hardware back key; a true result tells React Native that
 * the press is dealt with.
 */
import { BackHandler } from 'react-native';
import { BackKey, pressBack } from './backHandlers';

BackHandler.addEventListener('hardwareBackPress', pressBack);

export { BackKey };
