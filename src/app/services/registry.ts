/*
 * Makes the app's services once, when the module is first loaded, so importers share the same
 * instances. ServiceRegistry has to be built first, because EmergencyAlert is handed its
 * Notification service while AppServices is being made.
 */
import { LinksService } from '../../net/links/service';
import { NotificationService } from '../../platform/notify';
import { SerialExecutor } from '../tasks/serialExecutor';
import { CapabilitiesService } from './capabilities';
import { DownloadService } from './downloads';
import { EmergencyAlert } from './emergencyAlert';
import { LoneWorkerService } from './loneWorker';
import { UploadService } from './uploads';
import { VideoStream } from './videoStream';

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
 * The checkIn of LoneWorker swallows a failed request, so a caller cannot learn from its promise
 * whether it arrived.
 */
export const AppServices = {
  DeepLink: new LinksService(),
  EmergencyAlert: new EmergencyAlert(ServiceRegistry.Notification),
  LoneWorker: new LoneWorkerService(),
};
