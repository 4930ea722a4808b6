import { getRawPathFromWindow, queryOf } from '@/routing/web-path';

/** Where an address leads that has no screen of its own: a replacement, or nothing to replace. */
export function redirectOf(path: string): string | null {
  const query = queryOf(getRawPathFromWindow());
  if (path === '/login') return query ? `/chat?${query}` : '/chat';
  if (path === '/' || path === '') return '/chat';
  return null;
}
