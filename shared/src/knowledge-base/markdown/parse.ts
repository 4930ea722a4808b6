import { splitRow } from '@/design/markdown/table-row';
import { slugifyHeading } from '@/design/values/heading-id';
import { withSlash } from '@/routing/web-path';
import { parseInline, type KbInlinePart } from './inline';
import type { KbHeadingEntry } from './props';
import { isAssetRef } from './references';

export type KbMarkdownBlock =
  | { kind: 'heading'; level: number; id: string; inline: KbInlinePart[] }
  | { kind: 'p' | 'li'; inline: KbInlinePart[] }
  | { kind: 'quote'; lines: KbInlinePart[][] }
  | { kind: 'code'; text: string }
  | { kind: 'table'; rows: KbInlinePart[][][] }
  | { kind: 'assetImage'; alt: string; path: string }
  | { kind: 'image'; alt: string; url: string }
  | { kind: 'hr' };
type Quote = Extract<KbMarkdownBlock, { kind: 'quote' }>;

interface KbParsedMarkdown {
  blocks: KbMarkdownBlock[];
  headings: KbHeadingEntry[];
}

/** Lines after these are shown as plain text: an element for each would keep the page busy for seconds. */
const MAX_LINES = 10_000;
const FENCE = '```';
const QUOTE = /^\s*>[ \t]?(.*)$/s;
/** Matches the line between a table's head and its rows. */
const isTableSeparator = (line: string): boolean => /^[ \t\r\f\v:|-]*$/.test(line);
const IMAGE = /^[ \t\r\f\v]*!\[([^\]]*)\]\(([^) \t\r\f\v]+)\)[ \t\r\f\v]*$/;
const HEADING = /^(#{1,6})[ \t\r\f\v]+(.*)$/s;
const ITEM = /^[ \t\r\f\v]*(?:[-*+]|\d+[.)])[ \t\r\f\v]+([^ \t\r\f\v].*)$/s;
const RULE = /^\s*(?:-{3,}|\*{3,})\s*$/;

const cellsOf = (line: string) => splitRow(line).map(parseInline);

function imageBlock(alt: string, address: string): KbMarkdownBlock[] {
  if (isAssetRef(address)) return [{ kind: 'assetImage', alt, path: withSlash(address) }];
  return /^https?:\/\//i.test(address) ? [{ kind: 'image', alt, url: address }] : [];
}

/**
 * Parses the markdown of the service's pages line by line, without nesting. Other clients parse this stored format in
 * the same way. The assistant's answers are parsed by `design/markdown` instead.
 */
export function parseKnowledgeMarkdown(markdown: string | null | undefined): KbParsedMarkdown {
  const blocks: KbMarkdownBlock[] = [];
  const headings: KbHeadingEntry[] = [];
  let code: string[] | null = null;
  let table: string[] = [];
  /** The open quote, which takes further lines; after a blank line only quoted ones. */
  let quote: Quote | null = null;
  let isAfterBlankLine = false;

  const endTable = () => {
    if (table.length)
      blocks.push({ kind: 'table', rows: table.filter((line) => !isTableSeparator(line)).map(cellsOf) });
    table = [];
  };
  const addToQuote = (text: string) => {
    const isBlank = !text.trim();
    const current: Quote = quote ?? { kind: 'quote', lines: [] };
    if (!quote) blocks.push(current);
    if (!isBlank) current.lines.push(parseInline(text));
    // A quote without text ends at once: unquoted lines do not continue it.
    quote = current.lines.length ? current : null;
    isAfterBlankLine = isBlank;
  };

  const lines = (markdown ?? '').split('\n');
  const rest = lines.splice(MAX_LINES);
  for (const rawLine of lines) {
    const line = rawLine.replace(/\r$/, '');
    if (line.trimStart().startsWith(FENCE)) {
      if (code) blocks.push({ kind: 'code', text: code.join('\n') });
      else endTable();
      code = code ? null : [];
      quote = null;
      continue;
    }
    if (code) {
      code.push(line);
      continue;
    }
    const quoted = QUOTE.exec(line)?.[1];
    if (quoted !== undefined) {
      endTable();
      addToQuote(quoted.replace(/[ \t]+$/, ''));
    } else if (!line.trim()) {
      endTable();
      isAfterBlankLine = true;
    } else if (quote && !isAfterBlankLine) addToQuote(line);
    else {
      quote = null;
      if (line.indexOf('|', 1) > 0) table.push(line);
      else {
        endTable();
        blocks.push(...parseLine(line, headings));
      }
    }
  }
  endTable();
  if (code) blocks.push({ kind: 'code', text: code.join('\n') });
  if (rest.length) blocks.push({ kind: 'code', text: rest.join('\n') });
  return { blocks, headings };
}

/** Parses a line that is a block by itself. Images with an unsupported address are dropped. */
function parseLine(line: string, headings: KbHeadingEntry[]): KbMarkdownBlock[] {
  const [, alt = '', address] = IMAGE.exec(line) ?? [];
  if (address) return imageBlock(alt, address);
  const [, marks, title = ''] = HEADING.exec(line) ?? [];
  if (marks) {
    const text = title.trim();
    const heading = { id: slugifyHeading(text), level: marks.length };
    headings.push({ ...heading, text });
    return [{ kind: 'heading', ...heading, inline: parseInline(text) }];
  }
  const item = ITEM.exec(line)?.[1];
  if (item) return [{ kind: 'li', inline: parseInline(item) }];
  return [RULE.test(line) ? { kind: 'hr' } : { kind: 'p', inline: parseInline(line) }];
}
