import type { CookieAttributes } from './storage-item';

/** Returns null without a document, or when the page may not use cookies. */
function cookieText(): string | null {
  try {
    return document.cookie;
  } catch {
    return null;
  }
}
export const cookiesAvailable = (): boolean => cookieText() !== null;

const pairs = (): string[] =>
  cookieText()
    ?.split(';')
    .map((pair) => pair.trim()) ?? [];

export function getCookieValue(name: string): string | null {
  for (const pair of pairs()) {
    const [key, value] = pair.split('=');
    if (key !== name || value === undefined) continue;
    try {
      return decodeURIComponent(value);
    } catch {
      return value;
    }
  }
  return null;
}

export function setCookieValue(name: string, text: string, attributes: CookieAttributes): void {
  const { path, domain, sameSite, secure, httpOnly } = attributes;
  document.cookie = [
    `${name}=${encodeURIComponent(text)}`,
    path && `path=${path}`,
    domain && `domain=${domain}`,
    sameSite && `SameSite=${sameSite}`,
    secure && 'Secure',
    httpOnly && 'HttpOnly',
  ]
    .filter(Boolean)
    .join('; ');
}

export function removeCookieValue(name: string): void {
  if (cookiesAvailable()) document.cookie = `${name}=; expires=Thu, 01 Jan 1970 00:00:00 GMT; path=/`;
}

export const getAllCookieKeys = (): string[] =>
  pairs()
    .map((pair) => pair.split('=')[0] ?? '')
    .filter(Boolean);

export const clearAllCookies = (): void => getAllCookieKeys().forEach(removeCookieValue);
