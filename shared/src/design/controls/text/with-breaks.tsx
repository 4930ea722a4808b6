import { Fragment, type ReactNode } from 'react';

/** An element for each of 50,000 lines would keep the page busy for seconds. */
const MAX_BREAKS = 2000;

/** Converts line breaks to `<br>`: word processors turn plain line breaks in copied HTML into spaces. */
export function withBreaks(text: string): ReactNode {
  if (!text.includes('\n')) return text;
  const lines = text.split(/\r?\n/);
  const rest = lines.splice(MAX_BREAKS);
  const elements = lines.map((line, index) => (
    <Fragment key={index}>
      {index ? <br /> : null}
      {line}
    </Fragment>
  ));
  if (!rest.length) return elements;
  return [...elements, <span key="rest" style={{ whiteSpace: 'pre-wrap' }}>{`\n${rest.join('\n')}`}</span>];
}
