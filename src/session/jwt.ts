import { decodeText } from '../core/base64';

type Payload = { exp?: number; [claim: string]: unknown };

/** A token's payload, unchecked: it only tells when the token ends. None when it cannot be read. */
const parseJWT = (token = ''): Payload | undefined => {
  const parts = token.split('.');
  try {
    return (parts.length === 3 && JSON.parse(decodeText(parts[1]))) || undefined;
  } catch {
    return undefined;
  }
};

/** In milliseconds since 1970. */
export const getExpiration = (token?: string) => {
  const exp = parseJWT(token)?.exp;
  return typeof exp === 'number' ? exp * 1000 : undefined;
};

export const getTimeUntilExpiration = (token?: string) => Math.max((getExpiration(token) ?? 0) - Date.now(), 0);
