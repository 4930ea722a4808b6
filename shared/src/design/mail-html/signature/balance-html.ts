import { scanTags, VOID_TAGS } from './html-tree';

const TABLE_PARTS = new Set('tr td th tbody thead tfoot caption colgroup'.split(' '));
/** Elements that are closed automatically at the end of a table cell. */
const AUTO_CLOSED = new Set(['p', 'li', 'dd', 'dt', ...TABLE_PARTS]);

/** Escapes "<" that does not start a tag or a complete comment, but could in combination with the following text. */
const escapeLooseBrackets = (text: string): string =>
  text.replace(/<(?!!--[\s\S]*?-->|!doctype[^>]*>)/gi, '&lt;');

/**
 * Removes unmatched closing tags and closes open elements, so that the HTML of a signature cell cannot affect the
 * signature's other rows. Returns valid HTML unchanged.
 */
export function balanceHtml(html: string): string {
  const open: string[] = [];
  let result = '';
  let done = 0;
  for (const { name, start, end, closing, selfClosing } of scanTags(html)) {
    result += escapeLooseBrackets(html.slice(done, start));
    done = end;
    if (closing) {
      const openIndex = open.lastIndexOf(name);
      if (openIndex < 0) continue;
      open.splice(openIndex);
    } else {
      // A cell without a table would close the surrounding cell.
      if (TABLE_PARTS.has(name) && !open.includes('table')) continue;
      if (!selfClosing && !VOID_TAGS.has(name)) open.push(name);
    }
    result += html.slice(start, end);
  }
  const ends = open.toReversed().filter((name) => !AUTO_CLOSED.has(name));
  return result + escapeLooseBrackets(html.slice(done)) + ends.map((name) => `</${name}>`).join('');
}
