/*
 * Flattens inline HTML into a list of text nodes and breaks. While it walks through the tags, a
 * list of active marks is kept up to date, and each piece of text gets the marks that apply at
 * that point.
 */
import { scanTags, unescapeHtml } from './html-tree';
import type { SignatureDocNode, SignatureMark } from './signature-doc';

const MARKS: Readonly<Record<string, string>> = {
  strong: 'bold',
  b: 'bold',
  em: 'italic',
  i: 'italic',
  u: 'underline',
  s: 'strike',
  strike: 'strike',
  a: 'link',
};

/**
 * Parses inline HTML to text nodes and line breaks. Tags without a corresponding mark are removed, but not their text.
 */
export function parseInlineHtml(html: string): SignatureDocNode[] {
  const nodes: SignatureDocNode[] = [];
  const openTags: string[] = [];
  const marks: SignatureMark[] = [];
  // The marks are copied, since the shared list goes on changing after the node is made.
  const addText = (source: string) => {
    if (source)
      nodes.push({
        type: 'text',
        text: unescapeHtml(source),
        ...(marks.length > 0 ? { marks: [...marks] } : {}),
      });
  };

  let done = 0;
  for (const { name, start, end, closing, selfClosing, attrs } of scanTags(html)) {
    addText(html.slice(done, start));
    done = end;
    const type = MARKS[name];
    if (closing) {
      const match = openTags.lastIndexOf(name);
      if (match < 0) continue;
      // Only the matching tag is removed, not those opened after it: in `<b><i>x</b>y</i>` the "y"
      // stays italic.
      openTags.splice(match, 1);
      marks.splice(
        marks.findLastIndex((mark) => mark.type === type),
        1,
      );
    } else if (name === 'br') {
      nodes.push({ type: 'hardBreak' });
    } else if (type && !selfClosing && (type !== 'link' || attrs['href'])) {
      openTags.push(name);
      marks.push(type === 'link' ? { type, attrs: { href: attrs['href'] } } : { type });
    }
  }
  addText(html.slice(done));
  // Callers get at least one node; paragraphNode filters the empty text out again.
  return nodes.length > 0 ? nodes : [{ type: 'text', text: '' }];
}
