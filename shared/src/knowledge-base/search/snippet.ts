/** A piece of a snippet; `spaced` tells that a blank stood before it. */
interface KbSnippetRun {
  text: string;
  highlight: boolean;
  spaced: boolean;
}

/** What was looked for stands between "**", or in a span of the class "keyword". */
const SNIPPET_MARKER =
  /\*\*([\s\S]*?)\*\*|<span\b[^>]*?\sclass\s*=\s*(?:"[^"]*\bkeyword\b[^"]*"|'[^']*\bkeyword\b[^']*')[^>]*>([\s\S]*?)<\/span>/gi;

const NAMED: Record<string, string> = { amp: '&', apos: "'", gt: '>', lt: '<', nbsp: ' ', quot: '"' };

const HIGHEST_CODE_POINT = 0x10_ff_ff;
export const decodeHtmlEntities = (text: string): string =>
  text.replaceAll(
    /&(?:#x([\da-f]+)|#(\d+)|([a-z]+));/gi,
    (written, hex?: string, decimal?: string, name = '') => {
      const code = hex ? Number.parseInt(hex, 16) : Number(decimal);
      if (hex || decimal) return code <= HIGHEST_CODE_POINT ? String.fromCodePoint(code) : written;
      return NAMED[String(name).toLowerCase()] ?? written;
    },
  );

/** Marks of headings and list items, where a line begins. */
const LINE_MARK = /(^|\n)\s*(?:#{1,6}\s+)?(?:(?:[-*+]|\d+[.)])\s+)?/g;

/** A snippet is cut anywhere, also within an address or a label, and the word that was found may stand in one. */
const withoutLinks = (text: string): string =>
  text
    .replaceAll(
      /!\[([^\]]*)\]\([^)]*(?:\)|$)|\[([^\]]+)\]\([^)]*(?:\)|$)/g,
      (_, alt?: string, label?: string) => alt ?? label ?? '',
    )
    .replace(/!?\[([^[\]]*)$/, '$1');

/**
 * The words of a text without its other markup; blanks at its ends stay.
 * @param isLineStart no: the text goes on behind a word that was found
 */
const wordsOf = (text: string, isLineStart = true): string =>
  decodeHtmlEntities(
    text
      .replaceAll(/<br\s*\/?>/gi, ' ')
      .replaceAll(/<\/?[a-z][^>]*>/gi, '')
      .replaceAll(/`([^`]+)`|~~([^~]+)~~/g, (_, code?: string, struck?: string) => code ?? struck ?? '')
      .replaceAll(LINE_MARK, (mark, start: string) => (start || isLineStart ? start && ' ' : mark))
      .replaceAll('|', ' ')
      .replaceAll(/\.{3,}|…+/g, '…')
      .replaceAll(/\s+/g, ' '),
  );
export const cleanSnippetText = (text: string): string => wordsOf(withoutLinks(text)).trim();

export function parseSearchSnippet(snippet: string | null | undefined): KbSnippetRun[] {
  const runs: KbSnippetRun[] = [];
  let spaced = false;
  const add = (piece: string, highlight: boolean) => {
    const words = wordsOf(piece, runs.length === 0);
    const text = words.trim();
    spaced ||= /^\s/.test(words);
    if (!text) return;
    runs.push({ text, highlight, spaced: spaced && runs.length > 0 });
    spaced = /\s$/.test(words);
  };
  const given = withoutLinks(snippet ?? '');
  let at = 0;
  for (const found of given.matchAll(SNIPPET_MARKER)) {
    add(given.slice(at, found.index), false);
    add(found[1] ?? found[2] ?? '', true);
    at = found.index + found[0].length;
  }
  add(given.slice(at), false);
  return runs;
}
