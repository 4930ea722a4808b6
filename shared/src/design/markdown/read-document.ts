import type { Token, Tokens } from 'marked';
import { isEscapedBracket } from './formula-syntax';
import { mayContainReferences, NO_LINKS, parseBlocks, parseInline, type Links } from './parse';
import type { Block } from './split-blocks';
import { StreamingText } from './streaming-text';
import { readAlign, splitRow } from './table-row';

/**
 * Reads a table. If a row has more cells than the header, for example due to a "|" in a name, the header is extended.
 */
function readTable(source: string, links: Links): Tokens.Table {
  const [head = '', delimiter = '', ...lines] = source.split('\n');
  const [header = [], ...rows] = [head, ...lines.filter(Boolean)].map(splitRow);
  const count = Math.max(header.length, ...rows.map((cells) => cells.findLastIndex(Boolean) + 1));
  const columns = readAlign(delimiter);
  const align = Array.from({ length: count }, (_, index) => columns[index] ?? null);
  const toCells = (cells: string[], isHead: boolean) =>
    align.map((side, index) => {
      const text = cells[index] ?? '';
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

function readBlock({ kind, source, isOpen }: Block, links: Links): Token[] {
  const usedLinks = links !== NO_LINKS && mayContainReferences(source) ? links : NO_LINKS;
  if (kind === 'table') return [readTable(source, usedLinks)];
  if (kind !== 'formula' || (!isOpen && isEscapedBracket(source))) return parseBlocks(source, usedLinks);
  const text = source.trim().replace(/^(?:\$\$|\\\[)|(?:\$\$|\\\])$/g, '');
  const formula: Token = { type: 'formula', raw: source, text: text.trim(), display: true };
  return [{ type: 'paragraph', raw: source, text: source, tokens: [formula] }];
}

/** Parses a complete text in the same way as it is rendered; used for copying and exporting. */
export function readDocument(markdown: string): Token[] {
  const { chapters, links } = new StreamingText().read(markdown);
  return chapters.flat().flatMap(({ blocks }) => blocks.flatMap((block) => readBlock(block, links)));
}
