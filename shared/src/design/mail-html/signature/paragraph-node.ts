import { scanTags } from './html-tree';
import { parseInlineHtml } from './inline-reader';
import type { SignatureAlignment } from './signature-block';
import type { SignatureDocNode } from './signature-doc';

/**
 * Converts blocks to line breaks as a browser would show them: the end of a `p` or `div` becomes a break, a `br` at
 * that end does not add a second one, and line breaks in the source become spaces.
 */
function blocksToBreaks(html: string): string {
  let result = '';
  let done = 0;
  let breaks = 0;
  let lineFilled = false;
  const addText = (source: string) => {
    let text = source.replace(/\s*[\r\n]\s*/g, ' ');
    if (!lineFilled && source !== text) text = text.trimStart();
    if (!text) return;
    result += '<br />'.repeat(breaks) + text;
    breaks = 0;
    lineFilled = true;
  };
  for (const { name, start, end } of scanTags(html)) {
    addText(html.slice(done, start));
    done = end;
    if (name === 'br') breaks += 1;
    else if (name !== 'p' && name !== 'div') result += html.slice(start, end);
    else if (lineFilled) breaks += 1;
    if (name === 'br' || name === 'p' || name === 'div') lineFilled = false;
  }
  addText(html.slice(done));
  return result;
}

export function paragraphNode(innerHtml: string, textAlign: SignatureAlignment): SignatureDocNode {
  const hasBlocks = /[\r\n]|<\/?(?:p|div)[\s/>]/i.test(innerHtml);
  const content = parseInlineHtml(hasBlocks ? blocksToBreaks(innerHtml) : innerHtml);
  // The engine does not allow empty text nodes.
  const nodes = content.filter((node) => node.type !== 'text' || node.text);
  return { type: 'paragraph', attrs: { textAlign }, ...(nodes.length > 0 ? { content: nodes } : {}) };
}
