import type { CSSProperties } from 'react';

/** A style, or a list of them of which later entries win; empty entries are skipped. */
export type StyleProp = CSSProperties | null | undefined | false | '' | readonly StyleProp[];

export function flattenStyle(style: StyleProp): CSSProperties | undefined {
  if (!style) return undefined;
  return Array.isArray(style)
    ? Object.assign({}, ...(style as readonly StyleProp[]).map(flattenStyle))
    : (style as CSSProperties);
}

export const classes = (...names: (string | false | null | undefined)[]): string =>
  names.filter(Boolean).join(' ');
