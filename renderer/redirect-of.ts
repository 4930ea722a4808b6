import { AUTH_CONFIG } from '@/routing/paths';
import { getRawPathFromWindow, queryOf } from '@/routing/web-path';

/** Returns the replacement for an address without a screen of its own, or null. */
export function redirectOf(path: string): string | null {
  const query = queryOf(getRawPathFromWindow());
  if (path === AUTH_CONFIG.loginRoute) return query ? `/chat?${query}` : '/chat';
  if (path === '/' || path === '') return '/chat';
  return null;
}
