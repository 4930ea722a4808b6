import type { Token, Tokens } from 'marked';
import { languageOf } from './blocks';
import { replaceDiagramsByImages } from './diagram-images';
import { decodeMarkdownEntities } from './entities';
import { readHtmlTable, toGrid } from './html-table';
import { HREF, findElementPair, parseHtmlText, IMAGE_ADDRESS, stripTags } from './inline';
import { resolveExternalHref } from './links';
import { parseInline } from './parse';
import { readDocument } from './read-document';
import { sourceNumber } from './references';

/** Characters that have a meaning in some markdown dialect. */
const SPECIAL_CHARACTERS = /[\\`*_[\]<>~^$@|{"']|-(?=-)|\.(?=\.\.)|&(?=#?\w+;)/g;
/** Start of a line that would become a heading, a list, a definition or a title. */
const LINE_START = /^[ \t]*(?=[#=+:%-])/gm;
/** "1.", "(a)", "iv)" and "Table:", which start a list or a caption. */
const LIST_LABEL = /^[ \t]*(?:\(?(?:\d+|[a-z]|[ivxlcdm]+)|table)(?=[.):])/gim;

const escapeText = (text: string): string =>
  text.replace(SPECIAL_CHARACTERS, '\\$&').replace(LINE_START, '$&\\').replace(LIST_LABEL, '$&\\');
const joinLines = (text: string): string => text.replaceAll(/\s*\n\s*/g, ' ').trim();

/** A fence that is longer than all runs of backticks in the text. */
const fenceFor = (text: string, backticks: RegExp, minLength: number): string =>
  '`'.repeat(Math.max(minLength, ...(text.match(backticks) ?? []).map((run) => run.length + 1)));
function writeInlineCode(text: string): string {
  // Converters differ in how they escape "|" in code within a table.
  if (text.includes('|')) return escapeText(text);
  const fence = fenceFor(text, /`+/g, 1);
  const padding = /^`|`$/.test(text) ? ' ' : '';
  return fence + padding + joinLines(text) + padding + fence;
}

const MARKS: Record<string, string> = { strong: '**', em: '*', del: '~~' };
/** Wraps text in a mark, which must not be adjacent to a space inside. */
const wrapInMark = (text: string, mark: string): string =>
  text.replace(/^(\s*)(\S[\s\S]*?)(\s*)$/, (_, before: string, inner: string, after: string) =>
    [before, mark, inner, mark, after].join(''),
  );

/** Unicode characters for super- and subscript, as "10<sup>6</sup>" must not become 106. */
const RAISED_CHARACTERS: Record<string, string> = { sup: '⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁽⁾', sub: '₀₁₂₃₄₅₆₇₈₉₊₋₍₎' };
function toRaisedText(text: string, name: string): string | undefined {
  const characters = /^[+(-]?\d[\d,.、)-]*$/.test(text) ? RAISED_CHARACTERS[name] : undefined;
  return (
    characters &&
    text.replaceAll(/./g, (character) => characters['0123456789+-()'.indexOf(character)] ?? character)
  );
}

/** Escapes characters that would end the address of a link, such as ")". */
const escapeAddress = (address: string): string =>
  address.replaceAll(
    /[\s()<>\\|]/g,
    (character) => ({ '(': '%28', ')': '%29' })[character] ?? encodeURIComponent(character),
  );

function writeLink(href: string, label: string): string {
  const address = resolveExternalHref(href.trim());
  // Links to stored files work only in this client.
  if (!address) return label;
  return `[${label}](${escapeAddress(address)})`;
}

function writeElement(
  name: string,
  tag: string,
  tokens: readonly Token[],
  ancestors: readonly string[],
): string {
  const inner = writeInline(tokens, [...ancestors, name]);
  if (name === 'a') return writeLink(decodeMarkdownEntities(HREF.exec(tag)?.[1] ?? ''), inner);
  const raised = toRaisedText(tokens.map(({ raw }) => raw).join(''), name);
  if (raised) return raised;
  const mark = MARKS[name];
  return mark && !ancestors.includes(name) ? wrapInMark(inner, mark) : inner;
}

function writeToken(token: Tokens.Generic, ancestors: readonly string[]): string {
  switch (token.type) {
    case 'strong':
    case 'em':
    case 'del':
      return writeElement(token.type, '', token.tokens ?? [], ancestors);
    case 'codespan':
      return writeInlineCode(token['text']);
    case 'formula': {
      const delimiter = token['display'] ? '$$' : '$';
      return delimiter + joinLines(token['text']) + delimiter;
    }
    case 'link': {
      const number = sourceNumber(token['text']);
      return writeLink(token['href'], number ? escapeText(number) : writeInline(token.tokens, ancestors));
    }
    case 'image': {
      const text = escapeText(token['text']);
      return IMAGE_ADDRESS.test(token['href']) ? `![${text}](${escapeAddress(token['href'])})` : text;
    }
    case 'escape':
      return `\\${token['text']}`;
    case 'br':
      return '\n';
    case 'html':
      return /^<br\b/i.test(token.raw) ? '\n' : escapeText(stripTags(token.raw));
    case 'checkbox':
      return '';
    default:
      return token.tokens
        ? writeInline(token.tokens, ancestors)
        : escapeText(decodeMarkdownEntities(token['text'] ?? token.raw));
  }
}

/** Writes inline content. Line breaks in the result are meant to be visible. */
function writeInline(tokens: readonly Token[] = [], ancestors: readonly string[] = []): string {
  let written = '';
  for (let index = 0; index < tokens.length; index += 1) {
    const token = tokens[index] as Token;
    const pair = token.type === 'html' ? findElementPair(tokens, index) : null;
    const part = pair
      ? writeElement(pair.element, token.raw, tokens.slice(index + 1, pair.end), ancestors)
      : writeToken(token, ancestors);
    if (pair) index = pair.end;
    // The comment separates adjacent marks, which would be parsed as one.
    written += /[*~]$/.test(written) && /^[*~]/.test(part) ? `<!-- -->${part}` : part;
  }
  return written;
}

const writeLines = (tokens: readonly Token[] | undefined): string =>
  writeInline(tokens)
    .trim()
    .replaceAll(/\s*\n\s*/g, '\\\n');

/** Writes a table with one line for each row, as converters do not support line breaks in cells. */
function writeTable(rows: readonly (readonly string[])[], aligns: readonly (string | null)[] = []): string {
  const count = Math.max(...rows.map((cells) => cells.length));
  const toRow = (cells: readonly string[]) =>
    `| ${Array.from({ length: count }, (_, index) => joinLines(cells[index] ?? '')).join(' | ')} |`;
  const rule = Array.from({ length: count }, (_, index) => {
    const side = aligns[index];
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

/** Adds a list marker and indents the following lines. */
const addMarker = (marker: string, text: string): string =>
  marker + text.replaceAll(/\n(?=[^\n])/g, `\n${' '.repeat(marker.length)}`);

const writeList = ({ items, ordered, start, loose }: Tokens.List): string =>
  items
    .map(({ tokens, task, checked }, index) => {
      const marker = ordered ? `${(Number(start) || 1) + index}. ` : '- ';
      const box = task ? `[${checked ? 'x' : ' '}] ` : '';
      return addMarker(marker, box + writeBlocks(tokens, !loose));
    })
    .join(loose ? '\n\n' : '\n');

function writeBlock(token: Tokens.Generic): string {
  switch (token.type) {
    case 'heading':
      return `${'#'.repeat(token['depth'])} ${joinLines(writeInline(token.tokens))}`;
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
    // "---" directly above text would be parsed as front matter.
    case 'hr':
      return '* * *';
    case 'html':
      return writeHtml(token.raw);
    case 'def': {
      const number = sourceNumber(token['tag']);
      const source = writeLink(token['href'], escapeText(token['title'] || token['href']));
      return number ? `${escapeText(number)} ${source}` : '';
    }
    case 'space':
    case 'checkbox':
      return '';
    default:
      return writeLines(token.tokens ?? [token]);
  }
}

/** In a tight list item, a nested list follows without an empty line. */
function writeBlocks(tokens: readonly Token[] = [], isTight = false): string {
  let written = '';
  let previousType = '';
  for (const token of tokens) {
    const block = writeBlock(token);
    if (!block) continue;
    const isList = token.type === 'list';
    // The comment separates adjacent lists, which would be parsed as one.
    const separator =
      isList && previousType === 'list' ? '\n\n<!-- -->\n\n' : isList && isTight ? '\n' : '\n\n';
    written += (written && separator) + block;
    previousType = token.type;
  }
  return written;
}

/** YAML settings at the start of a text. */
const FRONT_MATTER = /^---\n(?:[\w-]+:.*\n(?:[ \t-].*\n)*)+---(?:\n|$)/;

/**
 * Converts markdown for programs that only support the standard syntax, strictly. It is generated from the parsed text,
 * so that the converted document has the same content as the screen.
 */
export async function toPortableMarkdown(text: string): Promise<string> {
  const markdown = text.replaceAll(/\r\n?/g, '\n');
  const [frontMatter = ''] = FRONT_MATTER.exec(markdown) ?? [];
  const tokens = readDocument(markdown.slice(frontMatter.length));
  await replaceDiagramsByImages(tokens);
  return frontMatter + writeBlocks(tokens);
}
