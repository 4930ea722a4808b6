import type { Cookie, CookiesSetDetails } from 'electron';

const LIFETIME_DAYS = 30;

/** Converts a session cookie into one that lasts 30 days; null for all other cookies. */
export function asPersistentCookie(cookie: Cookie, now: Date): CookiesSetDetails | null {
  const { name, value, domain, path, secure = false, httpOnly = false, sameSite } = cookie;
  if (cookie.expirationDate || !name || !value || !domain) return null;
  const expiry = new Date(now);
  expiry.setDate(expiry.getDate() + LIFETIME_DAYS);
  const host = domain.startsWith('.') ? `www${domain}` : domain;
  return {
    url: `${secure ? 'https' : 'http'}://${host}${path || '/'}`,
    name,
    value,
    domain,
    path: path || '/',
    secure,
    httpOnly,
    sameSite: sameSite ?? 'no_restriction',
    expirationDate: expiry.getTime() / 1000,
  };
}
