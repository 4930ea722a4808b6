import type { CSSProperties, HTMLAttributes } from 'react';

/** A style or a list of styles; later entries override earlier ones. */
export type StyleProp = CSSProperties | null | undefined | false | '' | readonly StyleProp[];

export function flattenStyle(style: StyleProp): CSSProperties | undefined {
  if (!style) return undefined;
  return Array.isArray(style)
    ? Object.assign({}, ...(style as readonly StyleProp[]).map(flattenStyle))
    : (style as CSSProperties);
}

export const classes = (...names: (string | false | null | undefined)[]): string =>
  names.filter(Boolean).join(' ');

/** Attributes of the DOM element of a control, including `data-` attributes. */
export type DomProps<Attributes = HTMLAttributes<HTMLDivElement>> =
  | Attributes
  | (Attributes & { [data: `data-${string}`]: unknown });
