/*
 * Puts live video behind an abstract adapter. Adapter.create looks through the integrations of an
 * account and wraps the supported one, or gives undefined when there is none. The adapter made
 * there keeps a single RTCSignalManager for its whole life: connecting, renewing, closing and
 * making controllers for rooms all go through it.
 */
import type { Integrations } from '../account/integrations';
import type { ExternalIntegration } from '../account/slices';
import type { TamsioVisionController } from './controller';
import { RTCSignalManager } from './signaling';
import type { StreamListeners } from './types';

type CreateTask = (kind: string, data: unknown) => unknown;

/** What the app asks of a service for live video. */
export abstract class VideoStreamAdapter {
  private taskCreator: CreateTask | null = null;

  constructor(
    private readonly id: ExternalIntegration['id'],
    private readonly type: string,
  ) {}

  getId = () => this.id;
  getType = () => this.type;

  /**
   * A second call fails instead of replacing the first creator. Until there is one, createTask
   * gives undefined.
   */
  setTaskCreator(create: CreateTask) {
    if (this.taskCreator) throw new Error('taskCreator already defined');
    this.taskCreator = create;
  }

  createTask(kind: string, data: unknown) {
    return this.taskCreator?.(kind, data);
  }

  /** Takes over what a new log-in has brought. */
  abstract renew(integrations: Integrations | undefined): void;
  /** Gives something truthy once it is connected. */
  abstract connect(): Promise<unknown>;
  abstract disconnect(): Promise<void>;
  /** Ends the attempts of an adapter that is not connected. */
  abstract abandon(): void;
  abstract createController(roomId: string, listeners: StreamListeners): TamsioVisionController | Promise<TamsioVisionController>;
}

const SIGNALING = 'signaling';

/** The first supported integration that heads its list. */
const findIntegration = (integrations: Integrations = {}) => {
  // The head of each list decides: [other, signaling] is passed over, and so is an empty list,
  // whose entry is undefined.
  const first = Object.values(integrations).find(([entry]) => entry?.type === SIGNALING)?.[0];
  // When this one has no uri, the lists after it are not tried.
  return first?.extra?.uri ? first : undefined;
};

class SignalingAdapter extends VideoStreamAdapter {
  private readonly client: RTCSignalManager;

  constructor({ id, extra }: ExternalIntegration) {
    super(id, SIGNALING);
    this.client = new RTCSignalManager(extra.uri, extra.iceServers ?? [], extra.token);
  }

  renew(integrations: Integrations | undefined) {
    const extra = findIntegration(integrations)?.extra;
    // The client stays the same, so the adapter can be kept. News without a usable integration
    // leaves the old settings in place.
    if (extra) this.client.renew(extra.uri, extra.iceServers ?? [], extra.token);
  }

  async connect() {
    const [connected] = await this.client.connect();
    return connected;
  }

  async disconnect() {
    this.abandon();
  }

  abandon() {
    this.client.close();
  }

  createController(roomId: string, listeners: StreamListeners) {
    return this.client.createController(roomId, listeners);
  }
}

export const Adapter = {
  create: (integrations?: Integrations): VideoStreamAdapter | undefined => {
    const integration = findIntegration(integrations);
    return integration && new SignalingAdapter(integration);
  },
};
