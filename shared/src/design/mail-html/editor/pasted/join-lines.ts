import { isBlank, isBlock, isBreak, renameElement } from '../dom';

const MAX_LINE_LENGTH = 90;
const LINE_ELEMENTS = 'div,center,address,dt,dd,figcaption,footer,header,main,nav,section';

/** Whether a node separates paragraphs: blocks and images. */
const isSeparator = (node: Node): node is HTMLElement =>
  isBlock(node) || (node instanceof Element && (node.matches('img') || node.querySelector('img') !== null));

/** Whether an element is a line without a margin. Word and Google Docs write lines as paragraphs without a margin. */
function isLine(node: HTMLElement): boolean {
  if (Array.from(node.children).some(isSeparator)) return false;
  const { marginTop, marginBottom } = node.style;
  const isTight = ![marginTop, marginBottom].some((distance) => Number.parseFloat(distance) > 0.01);
  if (!node.matches('p')) return isTight && node.matches(LINE_ELEMENTS);
  return isTight && (/\bMso/.test(node.className) || (marginTop !== '' && marginBottom !== ''));
}

const childrenOf = (parent: Element): HTMLElement[] => [...parent.children] as HTMLElement[];

/** Wraps text beside line elements in a line, as the first line of most mails has no element. */
function wrapText(parent: Element): void {
  let line: HTMLElement | undefined;
  for (const node of Array.from(parent.childNodes)) {
    if (isSeparator(node)) line = undefined;
    else if (line || node instanceof Element || !isBlank(node.textContent)) {
      if (!line) node.before((line = parent.ownerDocument.createElement('div')));
      line.append(node);
      // A break ends the line; a second one is an empty line.
      if (isBreak(node)) line = undefined;
    }
  }
}

const isEmpty = (line: Element): boolean =>
  !line.textContent.trim() && line.querySelectorAll('br').length < 2;

/**
 * Whether the elements are lines of text. Long texts without empty lines are paragraphs, whose margins were not copied.
 */
function hasLines(parent: Element): boolean {
  const lines = childrenOf(parent).filter(isLine);
  return lines.some(isEmpty) || lines.every(({ textContent }) => textContent.length < MAX_LINE_LENGTH);
}

/**
 * Joins lines to paragraphs. Mail programs write each line as a block, with an empty one between paragraphs; in this
 * editor each block would become a paragraph with a margin.
 */
export function joinLines(parent: HTMLElement): void {
  if (childrenOf(parent).some(isLine)) wrapText(parent);
  const shouldJoin = hasLines(parent);
  let paragraph: HTMLElement | undefined;
  for (const child of childrenOf(parent)) {
    if (!isLine(child)) {
      paragraph = undefined;
      if (child.localName !== 'table' && isBlock(child)) joinLines(child);
      continue;
    }
    if (!shouldJoin) continue;
    const isEmptyLine = isEmpty(child);
    if (isBreak(child.lastChild)) child.lastChild.remove();
    const isRightToLeft = child.dir === 'rtl';
    if (paragraph && !isEmptyLine && (paragraph.dir === 'rtl') === isRightToLeft) {
      paragraph.append(parent.ownerDocument.createElement('br'), ...child.childNodes);
      child.remove();
    } else if (paragraph && isEmptyLine) {
      // The first empty line separates two paragraphs.
      child.remove();
      paragraph = undefined;
    } else {
      const next = renameElement(child, 'p');
      next.removeAttribute('style');
      if (isEmptyLine) next.replaceChildren(parent.ownerDocument.createElement('br'));
      paragraph = isEmptyLine ? undefined : next;
    }
  }
}
