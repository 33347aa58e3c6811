/*
 * Creates the app's long-lived managers when this module is first loaded and offers them in two
 * tables. EmergencyAlert is handed the Notification instance of the first table, so both work on
 * the same object.
 */
import { SerialExecutor } from '../core/serialExecutor';
import { NotificationService } from '../platform/notify';
import { CapabilitiesService } from './account/capabilitiesService';
import { EmergencyAlert } from './alerts/emergencyAlarm';
import { LoneWorkerService } from './alerts/loneWorker';
import { deepLinks } from './links/service';
import { DownloadService } from './transfers/downloadService';
import { UploadService } from './transfers/uploadService';
import { VideoStream } from './video/service';

/** The managers that a log-in configures and a log-out ends; made once, never replaced. */
export const ServiceRegistry = {
  Capabilities: new CapabilitiesService(),
  Download: new DownloadService(),
  MainSerial: new SerialExecutor((task) => task.start()),
  Notification: new NotificationService(),
  Upload: new UploadService(),
  VideoStream: new VideoStream(),
};

/**
 * Has to stand below ServiceRegistry: EmergencyAlert's argument is read at once, and a const
 * cannot be read before its own line has run.
 */
export const AppServices = {
  DeepLink: deepLinks,
  EmergencyAlert: new EmergencyAlert(ServiceRegistry.Notification),
  LoneWorker: new LoneWorkerService(),
};
