/** In a browser a picked file lives as long as the page; what copies its address has to be quick. */
const PICKED = 'content://picked/';
/** Whatever is copied to such an address goes to the browser's downloads. */
const SAVED = 'content://saved/';

const picked = new Map<string, File>();

/** The last piece of an address is the file's name, as people judge a file by its ending. */
export const pickedAddress = (file: File) => {
  const address = `${PICKED}${crypto.randomUUID()}/${encodeURIComponent(file.name)}`;
  picked.set(address, file);
  return address;
};
export const isPicked = (address: string) => address.startsWith(PICKED);
export const pickedFile = (address: string) => picked.get(address);

export const savedAddress = (name: string, type: string) => SAVED + [type, name].map(encodeURIComponent).join('/');
export const isSaved = (address: string) => address.startsWith(SAVED);

const DOWNLOAD_STARTS_WITHIN = 60_000;

/** A click on a link, because a window that opens after a wait would be blocked. */
export const saveContent = (content: Blob, address: string) => {
  const [type, name] = address.slice(SAVED.length).split('/').map(decodeURIComponent);
  const link = document.createElement('a');
  // A file without a type would be taken for a text, and named like one.
  link.href = URL.createObjectURL(content.slice(0, content.size, type.includes('*') ? 'application/octet-stream' : type));
  link.download = name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), DOWNLOAD_STARTS_WITHIN);
};
