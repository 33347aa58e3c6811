/*
 * Keeps the bytes of blobs in one map and gives out only their descriptions. What the phone stores
 * itself gets a counted id, while createFromParts files its bytes under the id that the app chose.
 * Reading cuts the described range out of either until release drops the entry.
 */
import type { Methods } from '../reactBridge';

export interface BlobData {
  blobId: string;
  offset: number;
  size: number;
  type?: string;
}

/** Their bytes stay with the system; the app knows their numbers. */
export const createBlobs = () => {
  const blobs = new Map<string, Buffer>();
  let last = 0;
  const store = (bytes: Buffer): BlobData => {
    const blobId = `blob-${++last}`;
    blobs.set(blobId, bytes);
    return { blobId, offset: 0, size: bytes.length };
  };
  const read = ({ blobId, offset, size }: BlobData) => {
    const bytes = blobs.get(blobId);
    if (!bytes) throw new Error('The specified blob is invalid');
    // A size of -1 reaches to the end; offset 2 with size 3 gives bytes 2 to 4. The piece shares
    // its memory with the stored buffer, so nobody may write into it.
    return bytes.subarray(offset, size === -1 ? undefined : offset + size);
  };

  type Part = { type: 'string'; data: string } | { type: 'blob'; data: BlobData };
  const modules: Record<string, Methods> = {
    BlobModule: {
      getConstants: () => ({ BLOB_URI_SCHEME: 'content', BLOB_URI_HOST: 'app.quelmira.client.blobs' }),
      addNetworkingHandler: () => {},
      addWebSocketHandler: () => {},
      removeWebSocketHandler: () => {},
      // Joining copies the bytes, so the new blob outlives the release of those it was made from.
      createFromParts: (parts: Part[], blobId: string) =>
        void blobs.set(blobId, Buffer.concat(parts.map((part) => (part.type === 'string' ? Buffer.from(part.data) : read(part.data))))),
      release: (blobId: string) => void blobs.delete(blobId),
    },
    FileReaderModule: {
      readAsText: async (blob: BlobData, encoding: string) => new TextDecoder(encoding).decode(read(blob)),
      readAsDataURL: async (blob: BlobData) => `data:${blob.type || 'application/octet-stream'};base64,${read(blob).toString('base64')}`,
    },
  };
  return { store, read, modules };
};
export type Blobs = ReturnType<typeof createBlobs>;
