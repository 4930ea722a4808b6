import { scanTags, VOID_TAGS } from './html-tree';

const TABLE_PARTS = new Set('tr td th tbody thead tfoot caption colgroup'.split(' '));
/** Elements that the end of a table cell closes by itself. */
const CLOSES_ITSELF = new Set(['p', 'li', 'dd', 'dt', ...TABLE_PARTS]);

/** A "<" that begins no tag and no whole comment, yet might once it meets what follows. */
const escapeLooseBrackets = (text: string): string =>
  text.replace(/<(?!!--[\s\S]*?-->|!doctype[^>]*>)/gi, '&lt;');

/**
 * HTML from elsewhere that is to stand in a row of its own: ends without a beginning go, what stays open is closed,
 * so that it cannot swallow or break the rows around it. Sound HTML comes back unchanged.
 */
export function containedHtml(html: string): string {
  const open: string[] = [];
  let result = '';
  let done = 0;
  for (const { name, start, end, closing, selfClosing } of scanTags(html)) {
    result += escapeLooseBrackets(html.slice(done, start));
    done = end;
    // A cell without its table would end the cell it is put into.
    if (!closing && TABLE_PARTS.has(name) && !open.includes('table')) continue;
    const match = closing ? open.lastIndexOf(name) : -1;
    if (closing && match < 0) continue;
    if (closing) open.splice(match);
    else if (!selfClosing && !VOID_TAGS.has(name)) open.push(name);
    result += html.slice(start, end);
  }
  const ends = open.toReversed().filter((name) => !CLOSES_ITSELF.has(name));
  return result + escapeLooseBrackets(html.slice(done)) + ends.map((name) => `</${name}>`).join('');
}
