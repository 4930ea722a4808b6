import type { AuthData } from '@/core/auth';
import { serviceWebAddress } from '@/core/web-address';
import { AUTH_DATA_PARAM } from '@/routing/paths';

/**
 * Builds and parses addresses that open the web site signed in. The session is in the fragment, which
 * browsers never send to a server.
 */

const REDIRECT_PARAM = 'redirect';

function normalizeWebDomain(address: string): string {
  const text = address.trim() || serviceWebAddress();
  return (/^https?:\/\//i.test(text) ? text : `https://${text}`).replace(/\/+$/, '');
}

/**
 * Returns a path of this site. "//host" and "/\host" are rejected, because browsers read them as other
 * sites.
 */
function normalizeRedirectPath(path: string | null): string {
  if (!path || /^\/[/\\]/.test(path)) return '/';
  return path.startsWith('/') ? path : `/${path}`;
}

const serializeAuthData = ({ accessToken, refreshToken, userId, expiresAt }: AuthData): string =>
  JSON.stringify({ accessToken, refreshToken, userId, expiresAt: new Date(expiresAt).toISOString() });

const isText = (value: unknown): value is string => typeof value === 'string' && value !== '';

function parseAuthData(text: string | null): AuthData | null {
  try {
    const data = JSON.parse(text || 'null') as Partial<Record<keyof AuthData, unknown>> | null;
    const { accessToken, refreshToken, userId, expiresAt } = data ?? {};
    if (!isText(accessToken) || !isText(refreshToken) || !isText(userId) || !isText(expiresAt)) return null;
    const end = new Date(expiresAt);
    return Number.isNaN(end.getTime()) ? null : { accessToken, refreshToken, userId, expiresAt: end };
  } catch {
    return null;
  }
}

/** Without a web address, the configured one of the service is used. */
export const buildAuthenticatedWebUrl = (
  session: AuthData,
  redirectPath: string,
  webAddress: string,
): string =>
  `${normalizeWebDomain(webAddress)}/login#${new URLSearchParams([
    [AUTH_DATA_PARAM, serializeAuthData(session)],
    [REDIRECT_PARAM, normalizeRedirectPath(redirectPath)],
  ])}`;

export function parseAuthenticatedWebHash(
  fragment: string,
): { authData: AuthData; redirectPath: string } | null {
  const values = new URLSearchParams(fragment.replace(/^#/, ''));
  const authData = parseAuthData(values.get(AUTH_DATA_PARAM));
  return authData && { authData, redirectPath: normalizeRedirectPath(values.get(REDIRECT_PARAM)) };
}
