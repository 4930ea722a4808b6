import { createElement, type CSSProperties, type SVGProps } from 'react';

/** The page's SVG elements under the names that drawings use. */
const element =
  <Tag extends 'line' | 'text'>(tag: Tag) =>
  (attributes: SVGProps<Tag extends 'line' ? SVGLineElement : SVGTextElement>) =>
    createElement(tag, attributes);
export const Line = element('line');
export const Text = element('text');

/** Draws SVG markup that is built into the client. Never give it text from a user or the service. */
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
      // Markup of our own.
      dangerouslySetInnerHTML={{ __html: xml }}
    />
  );
}
