/*
 * Starts the app: atStart is loaded ahead of the other imports, start() runs before the components
 * and the headless task are registered, and CrashReporter.catchRest() comes last.
 */
import './src/platform/atStart';
import { registerRootComponent } from './src/platform/appRoot';
import { AppRegistry } from 'react-native';
import './src/features';
import { CrashReporter } from './src/platform/crash';
import { ServiceManager } from './src/platform/service';
import { HeadlessTasks, NativeTimerInterceptor } from './src/platform/timers';
import { App } from './src/root/App';
import { start } from './src/root/start';

start();
NativeTimerInterceptor.install({ minDelayMs: 1000 });
AppRegistry.registerComponent('quelm', () => App);
HeadlessTasks.register('QMServiceJS', ServiceManager.work);
registerRootComponent(App);
CrashReporter.catchRest();
