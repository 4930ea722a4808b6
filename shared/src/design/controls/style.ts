import type { CSSProperties, HTMLAttributes } from 'react';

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

/** Attributes for the page element behind a control; `data-` attributes may be written out too. */
export type DomProps<Attributes = HTMLAttributes<HTMLDivElement>> =
  | Attributes
  | (Attributes & { [data: `data-${string}`]: unknown });
