import type { Token, Tokens } from 'marked';
import { languageOf } from './blocks';
import { drawDiagrams } from './diagram-pictures';
import { decodeEntities } from './entities';
import { readHtmlTable, toGrid } from './html-table';
import { HREF, pairedElement, parseHtmlText, PICTURE, withoutTags } from './inline';
import { openableHref } from './links';
import { parseInline } from './parse';
import { readDocument } from './read-document';
import { sourceNumber } from './references';

/** Signs that mean something to one converter or another, wherever they stand. */
const SIGNS = /[\\`*_[\]<>~^$@|{"']|-(?=-)|\.(?=\.\.)|&(?=#?\w+;)/g;
/** What would begin a heading, a list, a definition or a title. */
const LINE_START = /^[ \t]*(?=[#=+:%-])/gm;
/** "1.", "(a)", "iv)" and "Table:", which begin a list or a caption. */
const COUNTED = /^[ \t]*(?:\(?(?:\d+|[a-z]|[ivxlcdm]+)|table)(?=[.):])/gim;

const asText = (text: string): string =>
  text.replace(SIGNS, '\\$&').replace(LINE_START, '$&\\').replace(COUNTED, '$&\\');

const oneLine = (text: string): string => text.replaceAll(/\s*\n\s*/g, ' ').trim();

const fenceFor = (text: string, sign: RegExp, least: number): string =>
  '`'.repeat(Math.max(least, ...(text.match(sign) ?? []).map((run) => run.length + 1)));
function asCode(text: string): string {
  // Converters do not agree on how a bar is written in the code of a table.
  if (text.includes('|')) return asText(text);
  const fence = fenceFor(text, /`+/g, 1);
  const inset = /^`|`$/.test(text) ? ' ' : '';
  return fence + inset + oneLine(text) + inset + fence;
}

const MARKS: Record<string, string> = { strong: '**', em: '*', del: '~~' };
/** A mark beside a blank is none. */
const withMark = (text: string, mark: string): string =>
  text.replace(/^(\s*)(\S[\s\S]*?)(\s*)$/, (_, before: string, inner: string, after: string) =>
    [before, mark, inner, mark, after].join(''),
  );

/** "10<sup>6</sup>" is not 106, nor "12<sup>1,2</sup>" 121,2. */
const RAISED: Record<string, string> = { sup: '⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁽⁾', sub: '₀₁₂₃₄₅₆₇₈₉₊₋₍₎' };
function raise(text: string, name: string): string | undefined {
  const signs = /^[+(-]?\d[\d,.、)-]*$/.test(text) ? RAISED[name] : undefined;
  return signs && text.replaceAll(/./g, (sign) => signs['0123456789+-()'.indexOf(sign)] ?? sign);
}

/** A round bracket would end an address. */
const asTarget = (address: string): string =>
  address.replaceAll(
    /[\s()<>\\|]/g,
    (sign) => ({ '(': '%28', ')': '%29' })[sign] ?? encodeURIComponent(sign),
  );

function asLink(href: string, label: string): string {
  const address = openableHref(href.trim());
  // The client's own files open nowhere else.
  if (!address) return label;
  return `[${label}](${asTarget(address)})`;
}

function writeElement(
  name: string,
  tag: string,
  tokens: readonly Token[],
  around: readonly string[],
): string {
  const inner = writeInline(tokens, [...around, name]);
  if (name === 'a') return asLink(decodeEntities(HREF.exec(tag)?.[1] ?? ''), inner);
  const raised = raise(tokens.map(({ raw }) => raw).join(''), name);
  if (raised) return raised;
  const mark = MARKS[name];
  return mark && !around.includes(name) ? withMark(inner, mark) : inner;
}

function writeToken(token: Tokens.Generic, around: readonly string[]): string {
  switch (token.type) {
    case 'strong':
    case 'em':
    case 'del':
      return writeElement(token.type, '', token.tokens ?? [], around);
    case 'codespan':
      return asCode(token['text']);
    case 'formula': {
      const sign = token['display'] ? '$$' : '$';
      return sign + oneLine(token['text']) + sign;
    }
    case 'link': {
      const number = sourceNumber(token['text']);
      return asLink(token['href'], number ? asText(number) : writeInline(token.tokens, around));
    }
    case 'image': {
      const text = asText(token['text']);
      return PICTURE.test(token['href']) ? `![${text}](${asTarget(token['href'])})` : text;
    }
    case 'escape':
      return `\\${token['text']}`;
    case 'br':
      return '\n';
    case 'html':
      return /^<br\b/i.test(token.raw) ? '\n' : asText(withoutTags(token.raw));
    case 'checkbox':
      return '';
    default:
      return token.tokens
        ? writeInline(token.tokens, around)
        : asText(decodeEntities(token['text'] ?? token.raw));
  }
}

/** What stands in a block. The end of a line in it is one that the reader is to see. */
function writeInline(tokens: readonly Token[] = [], around: readonly string[] = []): string {
  let written = '';
  for (let at = 0; at < tokens.length; at += 1) {
    const token = tokens[at] as Token;
    const pair = token.type === 'html' ? pairedElement(tokens, at) : null;
    const part = pair
      ? writeElement(pair.element, token.raw, tokens.slice(at + 1, pair.end), around)
      : writeToken(token, around);
    if (pair) at = pair.end;
    // Two marks side by side would be read as one.
    written += /[*~]$/.test(written) && /^[*~]/.test(part) ? `<!-- -->${part}` : part;
  }
  return written;
}

const writeLines = (tokens: readonly Token[] | undefined): string =>
  writeInline(tokens)
    .trim()
    .replaceAll(/\s*\n\s*/g, '\\\n');

/** Converters know no lines within a cell. */
function writeTable(rows: readonly (readonly string[])[], aligns: readonly (string | null)[] = []): string {
  const count = Math.max(...rows.map((cells) => cells.length));
  const toRow = (cells: readonly string[]) =>
    `| ${Array.from({ length: count }, (_, at) => oneLine(cells[at] ?? '')).join(' | ')} |`;
  const rule = Array.from({ length: count }, (_, at) => {
    const side = aligns[at];
    return side === 'center' ? ':-:' : side === 'right' ? '--:' : '---';
  });
  const [head = [], ...others] = rows;
  return [head, rule, ...others].map((cells) => toRow(cells)).join('\n');
}

function writeHtml(html: string): string {
  const table = readHtmlTable(html);
  const text = writeLines(parseHtmlText(table ? table.others : html));
  if (!table) return text;
  const rows = toGrid(table.rows).map((cells) =>
    Array.from(cells, (cell) => (cell ? writeInline(parseInline(cell.content)) : '')),
  );
  return [text, writeTable(rows)].filter(Boolean).join('\n\n');
}

/** Every line but the first stands below the text of the first. */
const withMarker = (marker: string, text: string): string =>
  marker + text.replaceAll(/\n(?=[^\n])/g, `\n${' '.repeat(marker.length)}`);

const writeList = ({ items, ordered, start, loose }: Tokens.List): string =>
  items
    .map(({ tokens, task, checked }, at) => {
      const marker = ordered ? `${(Number(start) || 1) + at}. ` : '- ';
      const box = task ? `[${checked ? 'x' : ' '}] ` : '';
      return withMarker(marker, box + writeBlocks(tokens, !loose));
    })
    .join(loose ? '\n\n' : '\n');

function writeBlock(token: Tokens.Generic): string {
  switch (token.type) {
    case 'heading':
      return `${'#'.repeat(token['depth'])} ${oneLine(writeInline(token.tokens))}`;
    case 'blockquote':
      return writeBlocks(token.tokens).replaceAll(/^/gm, '> ');
    case 'list':
      return writeList(token as Tokens.List);
    case 'table': {
      const { header, rows, align } = token as Tokens.Table;
      return writeTable(
        [header, ...rows].map((cells) => cells.map(({ tokens }) => writeInline(tokens))),
        align,
      );
    }
    case 'code': {
      const fence = fenceFor(token['text'], /^`{3,}/gm, 3);
      return `${fence}${languageOf(token['lang'])}\n${token['text']}\n${fence}`;
    }
    // Between "---" and text right below it, converters look for settings.
    case 'hr':
      return '* * *';
    case 'html':
      return writeHtml(token.raw);
    case 'def': {
      const number = sourceNumber(token['tag']);
      const source = asLink(token['href'], asText(token['title'] || token['href']));
      return number ? `${asText(number)} ${source}` : '';
    }
    case 'space':
    case 'checkbox':
      return '';
    default:
      return writeLines(token.tokens ?? [token]);
  }
}

/** In a tight item a list stands right below its text. */
function writeBlocks(tokens: readonly Token[] = [], isTight = false): string {
  let written = '';
  let last = '';
  for (const token of tokens) {
    const block = writeBlock(token);
    if (!block) continue;
    const isList = token.type === 'list';
    // Two lists below each other would be read as one.
    const between = isList && last === 'list' ? '\n\n<!-- -->\n\n' : isList && isTight ? '\n' : '\n\n';
    written += (written && between) + block;
    last = token.type;
  }
  return written;
}

/** Settings for the converter at the very beginning of a text. */
const SETTINGS = /^---\n(?:[\w-]+:.*\n(?:[ \t-].*\n)*)+---(?:\n|$)/;

/**
 * A markdown text for programs that know the usual rules only, and those to the letter. It is written anew from what the client
 * draws, so that a document reads as the screen does.
 */
export async function forConverters(text: string): Promise<string> {
  const markdown = text.replaceAll(/\r\n?/g, '\n');
  const [settings = ''] = SETTINGS.exec(markdown) ?? [];
  const tokens = readDocument(markdown.slice(settings.length));
  await drawDiagrams(tokens);
  return settings + writeBlocks(tokens);
}
