import { memo } from 'react';
import type { Tokens } from 'marked';
import { renderBlocks, renderListItems } from './blocks';
import { closeOpenMarks } from './close-open-marks';
import { renderInlineTokens } from './inline';
import { parseBlocks, parsePlainItems, type Links } from './parse';

/** Several list items, parsed together. */
const Items = memo(function Items({ text, links }: { text: string; links: Links }) {
  const plain = parsePlainItems(text, links);
  if (plain) return plain.map((tokens, index) => <li key={index}>{renderInlineTokens(tokens)}</li>);
  return parseBlocks(text, links).map((token, index) => {
    if (token.type === 'list') return renderListItems(token as Tokens.List, 0);
    // Empty lines at the end must not become a numbered item.
    return token.type === 'space' ? null : <li key={index}>{renderBlocks([token])}</li>;
  });
});

/** A list, split into pieces that render independently. */
export function ListBlock({
  source,
  cuts,
  links,
  isStreaming,
}: {
  source: string;
  cuts: readonly number[];
  links: Links;
  isStreaming: boolean;
}) {
  const starts = [0, ...cuts];
  const items = starts.map((start, index) => {
    const next = starts[index + 1];
    const text = source.slice(start, next);
    return (
      <Items
        key={index}
        text={isStreaming && next === undefined ? closeOpenMarks(text) : text}
        links={links}
      />
    );
  });
  const number = /^\s*(\d{1,9})[.)]/.exec(source)?.[1];
  return number === undefined ? <ul>{items}</ul> : <ol start={Number(number)}>{items}</ol>;
}
