import { ensureExternalUrlScheme } from '@/design/controls/external-link';

/**
 * The address of a link as somebody typed it: a bare host gets its scheme, a mail address and a telephone number
 * theirs. Empty for nothing and for what would run code.
 */
export function completeLink(typed: string): string {
  const address = typed.trim();
  if (/^[^\s@/:]+@[^\s@/:]+\.[^\s@/:]+$/.test(address)) return `mailto:${address}`;
  if (/^\+?\d[\d\s()-]{5,}$/.test(address)) return `tel:${address.replace(/[\s()]/g, '')}`;
  // Blanks and control characters inside a scheme do not stop a browser.
  // oxlint-disable-next-line no-control-regex
  return /^(?:javascript|vbscript|data):/i.test(address.replace(/[\s\u0000-\u001f]/g, ''))
    ? ''
    : ensureExternalUrlScheme(address);
}
