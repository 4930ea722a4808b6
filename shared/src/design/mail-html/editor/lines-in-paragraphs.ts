import { isSameSide, takeLook, withOwnLook } from './kept-looks';

const BLOCKS =
  'p,div,center,h1,h2,h3,h4,h5,h6,ul,ol,li,dl,dt,dd,pre,blockquote,table,hr,img,address,article,aside,figure,figcaption,footer,header,main,nav,section';
const LONGEST_LINE = 90;
const LINES = 'div,center,address,dt,dd,figcaption,footer,header,main,nav,section';

const isBlock = (node: Node): node is HTMLElement =>
  node instanceof Element && (node.matches(BLOCKS) || node.querySelector(BLOCKS) !== null);

/** A text right below the one before it. Word and Google write lines as paragraphs without a distance. */
function isLine(node: Node): node is HTMLElement {
  if (!(node instanceof HTMLElement) || node.querySelector(BLOCKS)) return false;
  const { marginTop, marginBottom } = node.style;
  const isTight = ![marginTop, marginBottom].some((distance) => Number.parseFloat(distance) > 0.01);
  if (!node.matches('p')) return isTight && node.matches(LINES);
  return isTight && (/\bMso/.test(node.className) || (marginTop !== '' && marginBottom !== ''));
}

/** Text that stands beside lines is one, too: most mails begin with it. */
function wrapText(parent: Element): void {
  let line: HTMLElement | undefined;
  for (const node of Array.from(parent.childNodes)) {
    if (isBlock(node)) line = undefined;
    else if (line || node instanceof Element || node.textContent?.trim()) {
      if (!line) node.before((line = parent.ownerDocument.createElement('div')));
      line.append(node);
      // A break ends it. The next one is an empty line.
      if (node.nodeName === 'BR') line = undefined;
    }
  }
}

const isEmpty = (line: Element): boolean =>
  !line.textContent.trim() && line.querySelectorAll('br').length < 2;

/** Web pages set paragraphs apart in ways that are not copied: long texts without an empty line are such. */
function hasLines(parent: Element): boolean {
  const lines = Array.from(parent.children).filter(isLine);
  return lines.some(isEmpty) || lines.every(({ textContent }) => textContent.length < LONGEST_LINE);
}

function join(parent: Element): void {
  if ([...parent.children].some(isLine)) wrapText(parent);
  const joins = hasLines(parent);
  let paragraph: HTMLElement | undefined;
  for (const child of Array.from(parent.children)) {
    if (!isLine(child)) {
      paragraph = undefined;
      if (isBlock(child)) join(child);
      continue;
    }
    if (!joins) continue;
    const isGap = isEmpty(child);
    if (child.lastChild?.nodeName === 'BR') child.lastChild.remove();
    const dir = child.dir === 'rtl' ? 'rtl' : '';
    if (paragraph && !isGap && paragraph.dir === dir && isSameSide(paragraph, child)) {
      paragraph.append(parent.ownerDocument.createElement('br'), ...withOwnLook(child, paragraph));
      child.remove();
    } else if (paragraph && isGap) {
      // The distance between two paragraphs.
      child.remove();
      paragraph = undefined;
    } else {
      const next = parent.ownerDocument.createElement('p');
      if (dir) next.dir = dir;
      takeLook(next, child);
      if (!isGap) next.append(...child.childNodes);
      child.replaceWith(next);
      paragraph = isGap ? undefined : next;
    }
  }
}

/**
 * Mail programs write each line as a block, and an empty one between paragraphs. In the engine all blocks are paragraphs:
 * an address would be drawn apart, and paragraphs three lines from each other.
 */
export function linesInParagraphs(html: string): string {
  if (!/<(?:div|center|address|d[td]|figcaption|footer|header|main|nav|section)\b|\bMso|margin/i.test(html))
    return html;
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  join(body);
  return body.innerHTML;
}
