import { ensureExternalUrlScheme } from '@/design/controls/external-link';

/**
 * Adds the missing scheme to a typed link: web, mail or telephone. Returns '' for empty input and for links that would
 * run code.
 */
export function completeLink(typed: string): string {
  const address = typed.trim();
  if (/^[^\s@/:]+@[^\s@/:]+\.[^\s@/:]+$/.test(address)) return `mailto:${address}`;
  if (/^\+?\d[\d\s()-]{5,}$/.test(address)) return `tel:${address.replace(/[\s()]/g, '')}`;
  // Browsers ignore spaces and control characters in a scheme.
  // oxlint-disable-next-line no-control-regex
  return /^(?:javascript|vbscript|data):/i.test(address.replace(/[\s\u0000-\u001f]/g, ''))
    ? ''
    : ensureExternalUrlScheme(address);
}
