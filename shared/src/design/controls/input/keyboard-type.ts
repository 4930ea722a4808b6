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

/** The on-screen keyboard for a field; it does not restrict what can be typed. */
export const inputMode = (type: KeyboardType): HTMLAttributes<HTMLElement>['inputMode'] => MODES[type];

/**
 * Converts full-width characters of Chinese input methods in numbers and addresses ("7。5", "ann＠acme。com"). In web
 * addresses only separators are converted, as paths may contain other full-width characters.
 */
export function toHalfWidth(text: string, type: KeyboardType): string {
  if (type === 'default') return text;
  const plain = type === 'url' ? /[．：／]/g : /.+/g;
  return text.replaceAll(plain, (signs) => signs.normalize('NFKC')).replaceAll('。', '.');
}
