import type { Token, Tokens } from 'marked';
import { readPicture, type Picture } from './picture';
import { readStrictly } from './strict-markdown';
import { decodeEntities } from '../prospects/import/xml-entities';

/** Consecutive text in the same format. */
export interface TextRun {
  text: string;
  bold?: boolean;
  isStruck?: boolean;
}
type Format = Omit<TextRun, 'text'>;
/** A paragraph, heading, list item or table of a document. */
export interface Block {
  /** 1 to 6 for headings, otherwise 0. */
  level: number;
  /** Indentation level, from lists and quotes. */
  inset: number;
  /** Bullet or number in front of the text. */
  mark: string;
  text: TextRun[];
  rows?: { text: TextRun[] }[][];
  picture?: Picture;
}

/** Removes tags and joins lines without a marked break. */
const stripTags = (text: string): string =>
  decodeEntities(text.replaceAll(/<!--[\s\S]*?-->|<[^<>]*>/g, '')).replaceAll('\n', ' ');

const runsOf = (tokens: Token[] = [], format: Format = {}): TextRun[] =>
  tokens.flatMap((token) => {
    if (token.type === 'br') return [{ text: '\n', ...format }];
    if (token.type === 'html') return [{ text: stripTags(token.raw), ...format }];
    if (token.type === 'link') {
      const name = runsOf(token.tokens, format);
      const text = name.map((run) => run.text).join('');
      const address = decodeEntities(String(token['href']));
      // Readers of a printed document cannot follow links, so the address is written behind the text, except
      // for source numbers.
      return text === address || /^\[?\d+\]?$/.test(text)
        ? name
        : [...name, { text: ` (${address})`, ...format }];
    }
    const inner = 'tokens' in token ? token.tokens : undefined;
    if (inner?.length)
      return runsOf(inner, {
        ...format,
        ...(token.type === 'strong' && { bold: true }),
        ...(token.type === 'del' && { isStruck: true }),
      });
    const text = 'text' in token ? String(token['text']) : token.raw;
    return [{ text: decodeEntities(text).replaceAll('\n', ' '), ...format }];
  });

function readBlocks(tokens: Token[], inset: number): Block[] {
  return tokens.flatMap((token): Block[] => {
    const common = { level: 0, inset, mark: '' };
    switch (token.type) {
      case 'space':
      case 'hr':
        return [];
      case 'heading':
        return [{ ...common, level: (token as Tokens.Heading).depth, text: runsOf(token.tokens) }];
      case 'blockquote':
        return readBlocks(token.tokens ?? [], inset + 1);
      case 'list': {
        const { items, ordered, start } = token as Tokens.List;
        return items.flatMap((item, index) => {
          const content = item.tokens.filter(({ type }) => type !== 'checkbox');
          const [first, ...rest] = readBlocks(content, inset + 1);
          const bullet = ordered ? `${(start || 1) + index}. ` : '• ';
          const mark = item.task ? `${bullet}[${item.checked ? 'x' : ' '}] ` : bullet;
          return first ? [{ ...first, mark }, ...rest] : [];
        });
      }
      case 'table': {
        const { header, rows } = token as Tokens.Table;
        const cells = [header, ...rows].map((row) => row.map((cell) => ({ text: runsOf(cell.tokens) })));
        return [{ ...common, text: [], rows: cells }];
      }
      case 'html': {
        const text = stripTags(token.raw).trim();
        return text ? [{ ...common, text: [{ text }] }] : [];
      }
      case 'def':
        return [];
      case 'code':
        return [{ ...common, text: [{ text: String(token['text']) }] }];
      default: {
        const inner = 'tokens' in token ? token.tokens : undefined;
        const [image] = inner ?? [];
        const picture = image?.type === 'image' && inner?.length === 1 && readPicture(String(image['href']));
        if (picture) return [{ ...common, text: [], picture }];
        return [
          { ...common, text: inner?.length ? runsOf(inner) : [{ text: decodeEntities(token.raw).trim() }] },
        ];
      }
    }
  });
}

/** Converts markdown into the blocks of a document. */
export const blocksOf = (markdown: string): Block[] => readBlocks(readStrictly(markdown), 0);
