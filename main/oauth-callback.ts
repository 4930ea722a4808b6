import type { OAuthWindowData } from '@/platform/host-contract';
import { parseAddress } from './parse-address';

/** Whether an address is the callback or lies below it: same origin, same path up to a segment boundary. */
function isCallback(address: URL, callback: URL): boolean {
  const path = callback.pathname.replace(/\/$/, '');
  return (
    address.protocol === callback.protocol &&
    address.host === callback.host &&
    (address.pathname === path || address.pathname.startsWith(`${path}/`))
  );
}

/** What a sign-in service sent back with an address, or null when the address is no finished callback. */
export function readOAuthCallback(address: string, callback: string): OAuthWindowData | null {
  const found = parseAddress(address);
  const expected = parseAddress(callback);
  if (!found || !expected || !isCallback(found, expected)) return null;

  const query = found.searchParams;
  if (query.get('code') || query.get('error')) {
    return {
      code: query.get('code'),
      state: query.get('state'),
      error: query.get('error'),
      errorDescription: query.get('error_description'),
    };
  }
  const fragment = new URLSearchParams(found.hash.slice(1));
  const values = fragment.get('access_token') ? fragment : query;
  const accessToken = values.get('access_token');
  if (!accessToken) return null;
  return {
    accessToken,
    refreshToken: values.get('refresh_token') ?? '',
    expiresAt: values.get('expires_at'),
  };
}
