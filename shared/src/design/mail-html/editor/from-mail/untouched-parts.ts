import { holdsBlocks, isBlank, isBlankText, leavesOf, wrap } from '../dom';
import { lookOf } from '../nodes/look';
import { styleOf } from '../style';

const CONTENT = 'br,img,hr,table,[data-bare]';

function isHidden(element: HTMLElement): boolean {
  const style = styleOf(element);
  return (
    element.hasAttribute('hidden') ||
    /^none/i.test(style.get('display') ?? '') ||
    /^hidden/i.test(style.get('visibility') ?? '') ||
    /^all/i.test(style.get('mso-hide') ?? '') ||
    ['max-height', 'opacity'].some((name) => Number.parseFloat(style.get(name) ?? '1') === 0)
  );
}

const isEmpty = (block: HTMLElement): boolean => isBlank(block.textContent) && !block.querySelector(CONTENT);

/** A wrapper that the engine takes as one piece. */
const setAside = (part: HTMLElement, name: 'div' | 'span'): void =>
  void (wrap([part], part.ownerDocument.createElement(name)).dataset['untouched'] = '');

const isWithin = (part: HTMLElement) => part.parentElement?.closest('[data-untouched]');

/** Hidden texts, and empty boxes that keep a distance or draw a line, are not edited. */
export function untouchedParts(body: HTMLElement): void {
  for (const part of body.querySelectorAll<HTMLElement>('[style],[hidden]')) {
    // Rows, cells and items have no place of their own; they keep their style.
    if (part.matches('tr,td,th,li') || isWithin(part) || !isHidden(part)) continue;
    const line = part.closest<HTMLElement>('p,div,h1,h2,h3,h4,h5,h6');
    const isAll =
      line && !holdsBlocks(line) && leavesOf(line).every((leaf) => part.contains(leaf) || isBlankText(leaf));
    if (isAll && line !== part && line !== body) setAside(line, 'div');
    else setAside(part, part.matches('p,div,h1,h2,h3,h4,h5,h6,ul,ol,table,blockquote,hr') ? 'div' : 'span');
  }
  for (const block of body.querySelectorAll<HTMLElement>('p,div,h1,h2,h3,h4,h5,h6'))
    if (isEmpty(block) && !block.matches('[data-bare],[data-untouched]') && !isWithin(block))
      if (lookOf(block)) setAside(block, 'div');
      else if (block.parentElement?.children.length !== 1) block.remove();
}
