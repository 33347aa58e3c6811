// What has to be there before anything else of the app is read.
// The engine has no plural rules of its own.
import 'intl-pluralrules';
// The system also starts the app without a screen, for a position or a notification, and wants to know at once who takes it.
import './deviceLocation';
import './notifier';
