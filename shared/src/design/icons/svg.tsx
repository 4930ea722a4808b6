import { createElement, type CSSProperties, type SVGProps } from 'react';

/** SVG elements as components. */
const element =
  <Tag extends 'line' | 'text'>(tag: Tag) =>
  (attributes: SVGProps<Tag extends 'line' ? SVGLineElement : SVGTextElement>) =>
    createElement(tag, attributes);
export const Line = element('line');
export const Text = element('text');

/**
 * Renders SVG markup without sanitizing. Only for markup in the source code, never for data from users or the service.
 */
export function SvgXml({
  xml,
  width,
  height,
  style,
}: {
  xml: string;
  width: number | string;
  height: number | string;
  style?: CSSProperties;
}) {
  return (
    <span
      style={{ display: 'inline-block', width, height, lineHeight: 0, ...style }}
      dangerouslySetInnerHTML={{ __html: xml }}
    />
  );
}
