import type { Cookie, CookiesSetDetails } from 'electron';

const KEPT_DAYS = 30;

/** A cookie that ends with its session, as one that lasts 30 days; null for any other cookie. */
export function asPersistentCookie(cookie: Cookie, now: Date): CookiesSetDetails | null {
  const { name, value, domain, path, secure = false, httpOnly = false, sameSite } = cookie;
  if (cookie.expirationDate || !name || !value || !domain) return null;
  const expiry = new Date(now);
  expiry.setDate(expiry.getDate() + KEPT_DAYS);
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
