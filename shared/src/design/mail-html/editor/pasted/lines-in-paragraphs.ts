import { isBlank, isBlock, isBreak, renamed } from '../dom';

const LONGEST_LINE = 90;
const LINES = 'div,center,address,dt,dd,figcaption,footer,header,main,nav,section';

/** Pictures, too, stand between paragraphs. */
const isApart = (node: Node): node is HTMLElement =>
  isBlock(node) || (node instanceof Element && (node.matches('img') || node.querySelector('img') !== null));

/** A text right below the one before it. Word and Google write lines as paragraphs without a distance. */
function isLine(node: HTMLElement): boolean {
  if (Array.from(node.children).some(isApart)) return false;
  const { marginTop, marginBottom } = node.style;
  const isTight = ![marginTop, marginBottom].some((distance) => Number.parseFloat(distance) > 0.01);
  if (!node.matches('p')) return isTight && node.matches(LINES);
  return isTight && (/\bMso/.test(node.className) || (marginTop !== '' && marginBottom !== ''));
}

const childrenOf = (parent: Element): HTMLElement[] => [...parent.children] as HTMLElement[];

/** Text that stands beside lines is one, too: most mails begin with it. */
function wrapText(parent: Element): void {
  let line: HTMLElement | undefined;
  for (const node of Array.from(parent.childNodes)) {
    if (isApart(node)) line = undefined;
    else if (line || node instanceof Element || !isBlank(node.textContent)) {
      if (!line) node.before((line = parent.ownerDocument.createElement('div')));
      line.append(node);
      // A break ends it. The next one is an empty line.
      if (isBreak(node)) line = undefined;
    }
  }
}

const isEmpty = (line: Element): boolean =>
  !line.textContent.trim() && line.querySelectorAll('br').length < 2;

/** Web pages set paragraphs apart in ways that are not copied: long texts without an empty line are such. */
function hasLines(parent: Element): boolean {
  const lines = childrenOf(parent).filter(isLine);
  return lines.some(isEmpty) || lines.every(({ textContent }) => textContent.length < LONGEST_LINE);
}

/**
 * Mail programs write each line as a block, and an empty one between paragraphs. Pasted blocks are paragraphs: an address would
 * be drawn apart, and paragraphs three lines from each other.
 */
export function linesInParagraphs(parent: HTMLElement): void {
  if (childrenOf(parent).some(isLine)) wrapText(parent);
  const joins = hasLines(parent);
  let paragraph: HTMLElement | undefined;
  for (const child of childrenOf(parent)) {
    if (!isLine(child)) {
      paragraph = undefined;
      if (child.localName !== 'table' && isBlock(child)) linesInParagraphs(child);
      continue;
    }
    if (!joins) continue;
    const isGap = isEmpty(child);
    if (isBreak(child.lastChild)) child.lastChild.remove();
    const isRight = child.dir === 'rtl';
    if (paragraph && !isGap && (paragraph.dir === 'rtl') === isRight) {
      paragraph.append(parent.ownerDocument.createElement('br'), ...child.childNodes);
      child.remove();
    } else if (paragraph && isGap) {
      // The distance between two paragraphs.
      child.remove();
      paragraph = undefined;
    } else {
      const next = renamed(child, 'p');
      next.removeAttribute('style');
      if (isGap) next.replaceChildren(parent.ownerDocument.createElement('br'));
      paragraph = isGap ? undefined : next;
    }
  }
}
