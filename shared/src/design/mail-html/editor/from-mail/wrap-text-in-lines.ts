import { containsBlocks, isBlank, isBlock, isBreak, unwrap, wrap } from '../dom';
import { readFormatting } from '../nodes/block-formatting';

/** Marks a line that had no element of its own, so that it is stored without one again. */
const markAsBare = (line: HTMLElement): void => void (line.dataset['bare'] = '');

function wrapTexts(parent: HTMLElement, canBeBare: boolean): void {
  const lines: ChildNode[][] = [[]];
  for (const node of parent.childNodes)
    if (isBlock(node)) lines.push([]);
    else lines.at(-1)?.push(node);
  for (const line of lines) {
    const words = line.filter((node) => !isBlank(node.textContent) || node instanceof Element);
    if (words.length === 0) for (const blank of line) blank.remove();
    else {
      const block = parent.ownerDocument.createElement(parent.localName === 'li' ? 'p' : 'div');
      wrap(line, block);
      // A line with only breaks is an empty line and needs an element for its height.
      if (canBeBare && !words.every(isBreak)) markAsBare(block);
    }
  }
}

const ownText = (parent: Element): string =>
  Array.from(parent.childNodes, (node) => (node instanceof Text ? node.data : '')).join('');

function startsWithLine({ localName, firstElementChild: first }: HTMLElement): boolean {
  if (!first) return localName === 'div';
  // The schema requires list items to start with text.
  return localName !== 'li' || (first.matches('p,div') && !containsBlocks(first));
}

/** Removes an unstyled box that contains the whole content of a cell. */
function unwrapPlainBox(cell: HTMLElement): void {
  const [box] = cell.children;
  if (!box?.matches('div:only-child:not([dir])') || !isBlank(ownText(cell))) return;
  if (!readFormatting(box)) unwrap(box);
}

/** Wraps all text in line elements, as required by the schema: also text beside blocks, in cells and in list items. */
export function wrapTextInLines(body: HTMLElement): void {
  wrapTexts(body, false);
  for (const parent of body.querySelectorAll<HTMLElement>('td,th,li,blockquote,div')) {
    if (parent.matches('td,th')) unwrapPlainBox(parent);
    // A `div` without blocks is a line itself.
    if (parent.localName === 'div' && !containsBlocks(parent)) continue;
    wrapTexts(parent, parent.localName !== 'li');
    if (startsWithLine(parent)) continue;
    const line = parent.ownerDocument.createElement('div');
    markAsBare(line);
    parent.prepend(line);
  }
}
