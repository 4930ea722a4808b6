import type { Token, Tokens } from 'marked';
import { isInBrackets } from './formula-syntax';
import { mayRefer, NO_LINKS, parseBlocks, parseInline, type Links } from './parse';
import type { Block } from './split-blocks';
import { StreamingText } from './streaming-text';
import { readAlign, splitRow } from './table-row';

/** A name in a cell may hold a bar: the row is then longer than the header, and the header gets empty cells. */
function readTable(source: string, links: Links): Tokens.Table {
  const [head = '', delimiter = '', ...lines] = source.split('\n');
  const [header = [], ...rows] = [head, ...lines.filter(Boolean)].map(splitRow);
  const count = Math.max(header.length, ...rows.map((cells) => cells.findLastIndex(Boolean) + 1));
  const columns = readAlign(delimiter);
  const align = Array.from({ length: count }, (_, at) => columns[at] ?? null);
  const toCells = (cells: string[], isHead: boolean) =>
    align.map((side, at) => {
      const text = cells[at] ?? '';
      return { text, tokens: parseInline(text, links), header: isHead, align: side };
    });
  return {
    type: 'table',
    raw: source,
    align,
    header: toCells(header, true),
    rows: rows.map((cells) => toCells(cells, false)),
  };
}

function readBlock({ kind, source, open }: Block, links: Links): Token[] {
  const known = links !== NO_LINKS && mayRefer(source) ? links : NO_LINKS;
  if (kind === 'table') return [readTable(source, known)];
  if (kind !== 'formula' || (!open && isInBrackets(source))) return parseBlocks(source, known);
  const text = source.trim().replace(/^(?:\$\$|\\\[)|(?:\$\$|\\\])$/g, '');
  const formula: Token = { type: 'formula', raw: source, text: text.trim(), display: true };
  return [{ type: 'paragraph', raw: source, text: source, tokens: [formula] }];
}

/** A whole text as the client draws it, for whatever takes it out of the client. */
export function readDocument(markdown: string): Token[] {
  const { chapters, links } = new StreamingText().read(markdown);
  return chapters.flat().flatMap(({ blocks }) => blocks.flatMap((block) => readBlock(block, links)));
}
