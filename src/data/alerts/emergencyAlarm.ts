import { EMERGENCY_NOTIFICATION, type BuiltNotification, type NotificationService } from '../../platform/notify';

/** The alarm's notification; it sounds once until it ends, however many emergencies are under way. */
class Audio {
  private alerting = false;
  private readonly notification: BuiltNotification;

  constructor(private readonly notifications: NotificationService) {
    const builder = notifications.create(EMERGENCY_NOTIFICATION, 'emergency', 'Emergency Alert', 'Go to map to view emergency location');
    builder.addListener('ended', () => this.onEnded());
    this.notification = builder.build();
  }

  async start() {
    if (this.alerting) return;
    this.alerting = true;
    this.notifications.notify(this.notification);
  }

  stop() {
    if (this.alerting) this.onEnded();
  }

  onEnded() {
    this.alerting = false;
  }
}

/** Knows which sets are in an emergency, and keeps the alarm going while there is one. */
export class EmergencyAlert {
  readonly activeEmergencies = new Set<string>();
  readonly notification: Audio;

  constructor(notifications: NotificationService) {
    this.notification = new Audio(notifications);
  }

  start(id: string) {
    if (this.activeEmergencies.has(id)) return false;
    this.activeEmergencies.add(id);
    void this.notification.start();
    return true;
  }

  stop(id: string) {
    if (!this.activeEmergencies.delete(id)) return false;
    if (this.activeEmergencies.size === 0) this.notification.stop();
    return true;
  }
}
