// What has to be there before anything else of the app is read.
// The engine has no plural rules of its own.
import 'intl-pluralrules';
import { atob } from 'js-base64';
// The system also starts the app without a screen, for a position or a notification, and wants to know at once who takes it.
import './deviceLocation';
import './notifier';

// Readers of HTML count on it, and not every version of the engine has it.
globalThis.atob ??= atob;
