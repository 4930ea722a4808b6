import type { OAuthWindowData } from '@/platform/host-contract';
import { parseAddress } from './parse-address';

/** Whether an address is the callback or a path below it, on the same origin. */
function isCallback(address: URL, callback: URL): boolean {
  const path = callback.pathname.replace(/\/$/, '');
  return (
    address.protocol === callback.protocol &&
    address.host === callback.host &&
    (address.pathname === path || address.pathname.startsWith(`${path}/`))
  );
}

/** Reads the result of a sign-in from an address; null when the address is not a complete callback. */
export function readOAuthCallback(address: string, callback: string): OAuthWindowData | null {
  const url = parseAddress(address);
  const expected = parseAddress(callback);
  if (!url || !expected || !isCallback(url, expected)) return null;

  const query = url.searchParams;
  if (query.get('code') || query.get('error')) {
    return {
      code: query.get('code'),
      state: query.get('state'),
      error: query.get('error'),
      errorDescription: query.get('error_description'),
    };
  }
  const fragment = new URLSearchParams(url.hash.slice(1));
  const values = fragment.get('access_token') ? fragment : query;
  const accessToken = values.get('access_token');
  if (!accessToken) return null;
  return {
    accessToken,
    refreshToken: values.get('refresh_token') ?? '',
    expiresAt: values.get('expires_at'),
  };
}
