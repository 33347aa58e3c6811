/**
 * Gives a fetch-like sender the cookie memory that a browser has. The jar of the request's origin
 * fills the cookie header before sending, and the set-cookie lines of the reply update that same
 * jar afterwards. The caller owns the map of jars, so a session lasts as long as that map is
 * passed on.
 */
const keepCookies = (jar: Map<string, string>, lines: string[]) => {
  for (const line of lines) {
    const [, name, value] = /^([^=;]+)=([^;]*)/.exec(line) ?? [];
    const expires = Date.parse(/;\s*expires=([^;]+)/i.exec(line)?.[1] ?? '');
    if (!name) continue;
    // Without an expires part the date is NaN, which is never below now, so a plain "a=1" is kept.
    if (/;\s*max-age=(0|-\d+)\b/i.test(line) || expires < Date.now()) jar.delete(name);
    else jar.set(name, value);
  }
};

/** Cookies by the address that has set them. */
export type Cookies = Map<string, Map<string, string>>;

/** Without cookies no request after the log-in would belong to a session. */
export const withCookies =
  (send: (request: Request) => Promise<Response>, cookies: Cookies): typeof fetch =>
  async (input, init) => {
    const request = new Request(input, init);
    if (request.credentials === 'omit') return send(request);
    const { origin } = new URL(request.url);
    const jar = cookies.get(origin) ?? new Map<string, string>();
    cookies.set(origin, jar);
    if (jar.size) request.headers.set('cookie', [...jar].map((cookie) => cookie.join('=')).join('; '));
    const response = await send(request);
    keepCookies(jar, response.headers.getSetCookie());
    return response;
  };
