interface KbSnippetRun {
  text: string;
  highlight: boolean;
  hasSpaceBefore: boolean;
}

/** Matches are enclosed in "**" or in a span of the class "keyword". */
const SNIPPET_MARKER =
  /\*\*([\s\S]*?)\*\*|<span\b[^>]*?\sclass\s*=\s*(?:"[^"]*\bkeyword\b[^"]*"|'[^']*\bkeyword\b[^']*')[^>]*>([\s\S]*?)<\/span>/gi;

const NAMED_ENTITIES: Record<string, string> = {
  amp: '&',
  apos: "'",
  gt: '>',
  lt: '<',
  nbsp: ' ',
  quot: '"',
};

const MAX_CODE_POINT = 0x10_ff_ff;
const decodeHtmlEntities = (text: string): string =>
  text.replaceAll(
    /&(?:#x([\da-f]+)|#(\d+)|([a-z]+));/gi,
    (entity, hex?: string, decimal?: string, name = '') => {
      const code = hex ? Number.parseInt(hex, 16) : Number(decimal);
      if (hex || decimal) return code <= MAX_CODE_POINT ? String.fromCodePoint(code) : entity;
      return NAMED_ENTITIES[String(name).toLowerCase()] ?? entity;
    },
  );

/** Markup of headings and list items at the start of a line. */
const LINE_MARK = /(^|\n)\s*(?:#{1,6}\s+)?(?:(?:[-*+]|\d+[.)])\s+)?/g;

/** Replaces links by their labels. A snippet can be cut within a link, and a match can be part of a label. */
const withoutLinks = (text: string): string =>
  text
    .replaceAll(
      /!\[([^\]]*)\]\([^)]*(?:\)|$)|\[([^\]]+)\]\([^)]*(?:\)|$)/g,
      (_, alt?: string, label?: string) => alt ?? label ?? '',
    )
    .replace(/!?\[([^[\]]*)$/, '$1');

/**
 * Removes other markup and keeps whitespace at the ends.
 * @param isLineStart false if the text follows a match in the same line
 */
const plainText = (text: string, isLineStart = true): string =>
  decodeHtmlEntities(
    text
      .replaceAll(/<br\s*\/?>/gi, ' ')
      .replaceAll(/<\/?[a-z][^>]*>/gi, '')
      .replaceAll(/`([^`]+)`|~~([^~]+)~~/g, (_, code?: string, struck?: string) => code ?? struck ?? '')
      .replaceAll(LINE_MARK, (mark, lineBreak: string) => {
        if (lineBreak) return ' ';
        return isLineStart ? '' : mark;
      })
      .replaceAll('|', ' ')
      .replaceAll(/\.{3,}|…+/g, '…')
      .replaceAll(/\s+/g, ' '),
  );
export const cleanSnippetText = (text: string): string => plainText(withoutLinks(text)).trim();

/** Splits a snippet into plain text and highlighted matches. */
export function parseSearchSnippet(snippet: string | null | undefined): KbSnippetRun[] {
  const parts: KbSnippetRun[] = [];
  let needsSpace = false;
  const add = (piece: string, highlight: boolean) => {
    const plain = plainText(piece, parts.length === 0);
    const text = plain.trim();
    needsSpace ||= /^\s/.test(plain);
    if (!text) return;
    parts.push({ text, highlight, hasSpaceBefore: needsSpace && parts.length > 0 });
    needsSpace = /\s$/.test(plain);
  };
  const source = withoutLinks(snippet ?? '');
  let position = 0;
  for (const match of source.matchAll(SNIPPET_MARKER)) {
    add(source.slice(position, match.index), false);
    add(match[1] ?? match[2] ?? '', true);
    position = match.index + match[0].length;
  }
  add(source.slice(position), false);
  return parts;
}
