import { isRichTextHtml } from './is-rich-text-html';
import { toDisplayText } from './plain-text';

const PARAGRAPHS = 'p,h1,h2,h3,h4,h5,h6,ul,ol,dl,pre,blockquote,table,hr';
const LINES = 'div,li,tr,dt,dd,center,address,section,article,header,footer';
const HIDDEN = 'style,script,head,title';

/** Markers for the start and end of lines and of paragraphs. */
const LINE = '\uE000';
const GAP = '\uE001';

function textOf(node: Node): string {
  if (node instanceof Text)
    return node.parentElement?.closest('pre') ? node.data : node.data.replace(/[^\S\u00A0]+/g, ' ');
  if (!(node instanceof Element) || node.matches(HIDDEN)) return '';
  if (node.localName === 'br') return '\n';
  const text = Array.from(node.childNodes, textOf).join('');
  if (node.matches('td,th')) return `${text}   `;
  if (node.localName === 'li') return `${LINE}- ${text.replace(/^[\s\uE000\uE001]+/, '')}${LINE}`;
  // A nested list is not separated by an empty line.
  if (node.matches('li ul, li ol')) return LINE + text + LINE;
  if (node.matches(PARAGRAPHS)) return GAP + text + GAP;
  return node.matches(LINES) ? LINE + text + LINE : text;
}

/** Converts HTML to text with lines, paragraphs and lists. */
export const htmlToText = (html: string): string =>
  textOf(new DOMParser().parseFromString(html, 'text/html').body)
    .replaceAll('\u00A0', ' ')
    // A line break at the end of a block is invisible; alone in its block it is an empty line.
    .replace(/([\uE000\uE001]) *\n *(?=[\uE000\uE001])/g, `$1${GAP}`)
    .replace(/\n *(?=[\uE000\uE001])/g, '')
    .replace(/ *[\uE000\uE001][\uE000\uE001 ]*/g, (edges) => (edges.includes(GAP) ? '\n\n' : '\n'))
    .replace(/ +$/gm, '')
    .replace(/\n{3,}/g, '\n\n')
    .trim();

/** Converts a stored mail, HTML or plain text, to text for translation. */
export const mailToText = (mail: string): string =>
  isRichTextHtml(mail) ? htmlToText(mail) : toDisplayText(mail);
