import type { Integrations } from '../account/integrations';
import type { VideoStreamAdapter } from './adapters';
import type { StreamListeners } from './types';

/** Live video, through whichever adapter the server's integrations ask for. */
export class VideoStream {
  private adapter: VideoStreamAdapter | null = null;
  private connected: unknown = false;

  /** A log-in that is tried again brings another adapter: nothing of the one before may stay. */
  async init(adapter?: VideoStreamAdapter | null) {
    if (!adapter) throw new Error();
    const ending = this.terminate();
    this.adapter = adapter;
    await ending;
  }

  async connect() {
    const { adapter } = this;
    if (!adapter) throw new Error();
    if (this.connected) return true;
    const connected = await adapter.connect();
    if (this.adapter === adapter) return (this.connected = connected);
    await adapter.disconnect();
    return false;
  }

  /** The rooms stay: another adapter would lose them. */
  renew(integrations: Integrations | undefined) {
    this.adapter?.renew(integrations);
  }

  join(roomId: string, listeners: StreamListeners) {
    if (!this.adapter) throw new Error();
    return this.adapter.createController(roomId, listeners);
  }

  async disconnect() {
    this.connected = false;
    await this.adapter?.disconnect();
    return true;
  }

  terminate = async () => {
    const { adapter, connected } = this;
    this.adapter = null;
    this.connected = false;
    if (connected) await adapter?.disconnect();
    // Its socket would go on trying with the token of who has logged out.
    else adapter?.abandon();
  };
}
