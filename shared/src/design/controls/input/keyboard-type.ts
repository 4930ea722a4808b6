import type { HTMLAttributes } from 'react';

const MODES = {
  default: undefined,
  'number-pad': 'numeric',
  numeric: 'numeric',
  'decimal-pad': 'decimal',
  'phone-pad': 'tel',
  'email-address': 'email',
  url: 'url',
} as const;
export type KeyboardType = keyof typeof MODES;

/** The on-screen keyboard a field asks for; it never restricts what can be typed. */
export const inputMode = (type: KeyboardType): HTMLAttributes<HTMLElement>['inputMode'] => MODES[type];

/**
 * What an input method in its wide letters makes of a number or an address: no mail would arrive there, and "7。5" is no 75.
 * Further letters of a web address may be meant: pages are named with them.
 */
export function withPlainSigns(text: string, type: KeyboardType): string {
  if (type === 'default') return text;
  const plain = type === 'url' ? /[．：／]/g : /.+/g;
  return text.replaceAll(plain, (signs) => signs.normalize('NFKC')).replaceAll('。', '.');
}
