import { holdsBlocks, isBlank, isBlock, isBreak, unwrap, wrap } from '../dom';
import { lookOf } from '../nodes/look';

/** The line stands in its parent without an element of its own, and is written so again. */
export const setBare = (line: HTMLElement): void => void (line.dataset['bare'] = '');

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
      // With nothing but breaks it is an empty line, which has a height.
      if (canBeBare && !words.every(isBreak)) setBare(block);
    }
  }
}

const ownText = (parent: Element): string =>
  Array.from(parent.childNodes, (node) => (node instanceof Text ? node.data : '')).join('');

function beginsWithLine({ localName, firstElementChild: first }: HTMLElement): boolean {
  if (!first) return localName === 'div';
  // In the engine's terms a list item begins with text.
  return localName !== 'li' || (first.matches('p,div') && !holdsBlocks(first));
}

/** A box without a look around all of a cell is not seen. */
function openPlainBox(cell: HTMLElement): void {
  const [box] = cell.children;
  if (!box?.matches('div:only-child:not([dir])') || !isBlank(ownText(cell))) return;
  if (!lookOf(box)) unwrap(box);
}

/** In the engine all text stands in lines: also that beside blocks, in cells and in list items. */
export function textInLines(body: HTMLElement): void {
  wrapTexts(body, false);
  for (const parent of body.querySelectorAll<HTMLElement>('td,th,li,blockquote,div')) {
    if (parent.matches('td,th')) openPlainBox(parent);
    // Without blocks in it, it is a line itself.
    if (parent.localName === 'div' && !holdsBlocks(parent)) continue;
    wrapTexts(parent, parent.localName !== 'li');
    if (beginsWithLine(parent)) continue;
    const line = parent.ownerDocument.createElement('div');
    setBare(line);
    parent.prepend(line);
  }
}
