import { rewriteTags } from './tag-reader';

const MAX_DEPTH = 200;
const MAX_ELEMENTS = 30_000;
/** Elements without content, and those that end by themselves. */
const ENDS_ITSELF =
  /^<\/?(?:area|br|col|dd|dt|embed|hr|img|input|li|link|meta|option|p|source|tbody|td|tfoot|th|thead|tr|wbr)[\s/>]/i;
const INSIDE_WORDS =
  /^<\/?(?:a|abbr|b|big|code|del|em|font|i|ins|s|small|span|strike|strong|sub|sup|tt|u|wbr)[\s/>]/i;

/**
 * Removes the tags, but not the text, of elements that are nested more deeply than in any real mail or follow thousands of others.
 * Browsers and the editor would be busy with them for many seconds.
 */
export function limitElements(html: string, maxElements = MAX_ELEMENTS, maxDepth = MAX_DEPTH): string {
  let count = 0;
  let depth = 0;
  return rewriteTags(html, /<\/?[a-z]/gi, (tag) => {
    const isClosing = tag[1] === '/';
    const nests = !ENDS_ITSELF.test(tag);
    if (!isClosing) count += 1;
    if (!isClosing && nests) depth += 1;
    const isTooDeep = nests && depth > maxDepth;
    if (isClosing && nests && depth) depth -= 1;
    if (!isTooDeep && (count <= maxElements || isClosing || /^<img\b/i.test(tag))) return tag;
    return INSIDE_WORDS.test(tag) ? '' : ' ';
  });
}
