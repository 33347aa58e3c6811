export type VideoAdapter = {
  getId: () => string;
  getType: () => string;
  setTaskCreator: (create: (kind: string, data: unknown) => unknown) => void;
  connect: () => Promise<unknown>;
  disconnect: () => Promise<unknown>;
  createController: (roomId: string, listeners: unknown) => unknown;
};

/** Live video, through whichever adapter the server's integrations ask for. */
export class VideoStream {
  private adapter: VideoAdapter | null = null;
  private connected: unknown = false;

  async init(adapter?: VideoAdapter | null) {
    if (!adapter) throw new Error();
    this.adapter = adapter;
  }

  async connect() {
    if (!this.adapter) throw new Error();
    if (this.connected) return true;
    this.connected = await this.adapter.connect();
    return this.connected;
  }

  join(roomId: string, listeners: unknown) {
    if (!this.adapter) throw new Error();
    return this.adapter.createController(roomId, listeners);
  }

  async disconnect() {
    await this.adapter?.disconnect();
    this.connected = false;
    return true;
  }

  terminate = async () => {
    if (this.adapter && this.connected) await this.disconnect();
    this.adapter = null;
  };
}
