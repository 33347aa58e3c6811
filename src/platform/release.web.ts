const PATIENCE_MS = 5000;

export const isOutdated = async () => {
  // Those that come later leave the page once they have run.
  const scripts = [...(globalThis.document?.querySelectorAll('script[defer]') ?? [])].map((script) => script.getAttribute('src')!);
  try {
    const reply = await fetch('/', { cache: 'no-store', signal: AbortSignal.timeout(PATIENCE_MS) });
    const page = await reply.text();
    return reply.ok && !scripts.every((address) => page.includes(address));
  } catch {
    return false;
  }
};
