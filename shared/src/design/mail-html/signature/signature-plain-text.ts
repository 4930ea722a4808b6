import { scanTags, unescapeHtml } from './html-tree';

const ELEMENTS =
  'a|abbr|address|article|b|big|blockquote|body|br|center|code|col|colgroup|dd|del|div|dl|dt|em|figure|font|footer|h[1-6]|head|header|hr|html|i|img|ins|li|main|meta|ol|p|pre|s|section|small|span|strike|strong|style|sub|sup|table|tbody|td|tfoot|th|thead|tr|tt|u|ul';
const TAG = new RegExp(`</?(?:${ELEMENTS})(?=[\\s/>])`, 'i');
const ENDS_LINE = /^(?:p|div|tr|td|th|li|h[1-6]|table)$/;

/** Whether a signature is HTML; addresses in angle brackets are plain text. */
export function looksLikeSignatureHtml(text: string): boolean {
  const match = TAG.exec(text);
  return match !== null && text.lastIndexOf('>') > match.index;
}

export function htmlToSignaturePlainText(html: string): string {
  if (!html.trim()) return '';
  // Some stored plain texts contain line breaks as literal "\n".
  if (!looksLikeSignatureHtml(html)) return html.replace(/\\r\\n|\\n/g, '\n').trim();
  let text = '';
  let done = 0;
  for (const { name, start, end, closing } of scanTags(html)) {
    text += html.slice(done, start);
    if (name === 'br' || (closing && ENDS_LINE.test(name))) text += '\n';
    done = end;
  }
  return unescapeHtml((text + html.slice(done)).replace(/<!--[\s\S]*?-->/g, ''))
    .replaceAll('\u00A0', ' ')
    .split(/\r\n?|\n/)
    .map((line) => line.replace(/[ \t]+/g, ' ').trim())
    .filter((line, index, lines) => line || lines[index - 1])
    .join('\n')
    .trim();
}
