import { memo } from 'react';
import type { Tokens } from 'marked';
import { drawBlocks, drawListItems } from './blocks';
import { closeOpenMarks } from './close-open-marks';
import { drawInline } from './inline';
import { parseBlocks, parsePlainItems, type Links } from './parse';

/** Items that stand together, parsed once. */
const Items = memo(function Items({ text, links }: { text: string; links: Links }) {
  const plain = parsePlainItems(text, links);
  if (plain) return plain.map((tokens, index) => <li key={index}>{drawInline(tokens)}</li>);
  return parseBlocks(text, links).map((token, index) => {
    if (token.type === 'list') return drawListItems(token as Tokens.List, 0);
    // Blank lines at the end are no item: it would have a number.
    return token.type === 'space' ? null : <li key={index}>{drawBlocks([token])}</li>;
  });
});

/** A list, cut into pieces that are drawn on their own and read as one list. */
export function ListBlock({
  source,
  cuts,
  links,
  arriving,
}: {
  source: string;
  cuts: readonly number[];
  links: Links;
  arriving: boolean;
}) {
  const starts = [0, ...cuts];
  const items = starts.map((start, index) => {
    const next = starts[index + 1];
    const text = source.slice(start, next);
    return (
      <Items key={index} text={arriving && next === undefined ? closeOpenMarks(text) : text} links={links} />
    );
  });
  const number = /^\s*(\d{1,9})[.)]/.exec(source)?.[1];
  return number === undefined ? <ul>{items}</ul> : <ol start={Number(number)}>{items}</ol>;
}
