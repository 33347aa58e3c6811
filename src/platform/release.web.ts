const PATIENCE_MS = 5000;

export const isOutdated = async () => {
  // Those that come later leave the page once they have run.
  const scripts = [...(globalThis.document?.querySelectorAll('script[defer]') ?? [])].map((script) => script.getAttribute('src')!);
  try {
    // A server may have the page only for whoever asks for one.
    const headers = { accept: 'text/html' };
    const reply = await fetch('/', { headers, cache: 'no-store', signal: AbortSignal.timeout(PATIENCE_MS) });
    const page = await reply.text();
    // While a server is updated, another page may stand there.
    const isApp = /<script [^>]*defer/.test(page);
    return reply.ok && isApp && !scripts.every((address) => page.includes(address));
  } catch {
    return false;
  }
};
