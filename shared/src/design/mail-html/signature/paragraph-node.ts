import { scanTags } from './html-tree';
import { parseInlineHtml } from './inline-reader';
import type { SignatureAlignment } from './signature-block';
import type { SignatureDocNode } from './signature-doc';

/**
 * Line breaks where a browser would show them: the ends of p and div become breaks, a br at such an end makes no
 * second one, and line ends in the source are blanks.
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
  const foreign = /[\r\n]|<\/?(?:p|div)[\s/>]/i.test(innerHtml);
  const content = parseInlineHtml(foreign ? blocksToBreaks(innerHtml) : innerHtml);
  // The editor's engine refuses empty text.
  const filled = content.filter((node) => node.type !== 'text' || node.text);
  return { type: 'paragraph', attrs: { textAlign }, ...(filled.length > 0 ? { content: filled } : {}) };
}
