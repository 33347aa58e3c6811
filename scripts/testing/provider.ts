import { createHash, randomFillSync, type BinaryToTextEncoding } from 'node:crypto';

/** Stands for expo-crypto, which wants a phone. */
export const crypto = {
  getRandomValues: randomFillSync,
  digestStringAsync: async (_algorithm: string, text: string, { encoding }: { encoding: BinaryToTextEncoding }) =>
    createHash('sha256').update(text).digest(encoding),
  CryptoDigestAlgorithm: { SHA256: 'SHA-256' },
  CryptoEncoding: { BASE64: 'base64', HEX: 'hex' },
};

/** Stands for expo-web-browser: a person who says at the provider's page who they are, or closes it. */
export const browser = {
  person: 'alice' as string | undefined,
  maybeCompleteAuthSession: () => {},
  openAuthSessionAsync: async (address: string, redirectUrl: string) => {
    const jar = new Map<string, string>();
    let url = address;
    let answer: string | undefined;
    while (browser.person && !url.startsWith(`${redirectUrl}?`)) {
      const cookie = [...jar].map((one) => one.join('=')).join('; ');
      const headers = { cookie, 'Content-Type': 'application/x-www-form-urlencoded' };
      const reply = await fetch(url, { method: answer ? 'POST' : 'GET', body: answer, redirect: 'manual', credentials: 'omit', headers });
      for (const line of reply.headers.getSetCookie()) {
        const [, name, value] = /^([^=]+)=([^;]*)/.exec(line)!;
        jar.set(name, value);
      }
      const next = reply.headers.get('location');
      if (!next && answer) throw new Error(`The provider refused: ${await reply.text()}`);
      if (next) url = new URL(next, url).href;
      // When the provider answers with a page instead of a redirect, it asks who signs in.
      answer = next ? undefined : `name=${browser.person}`;
    }
    return browser.person ? { type: 'success', url } : { type: 'dismiss' };
  },
};
