import { containsBlocks, isBlank, isBlankText, getLeaves, wrap } from '../dom';
import { readFormatting } from '../nodes/block-formatting';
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

/** Wraps a part in an element that the editor treats as one piece. */
const wrapUntouched = (part: HTMLElement, name: 'div' | 'span'): void =>
  void (wrap([part], part.ownerDocument.createElement(name)).dataset['untouched'] = '');

const isWithin = (part: HTMLElement) => part.parentElement?.closest('[data-untouched]');

/** Protects hidden text and empty boxes (spacers, lines) from being edited. */
export function markUntouchedParts(body: HTMLElement): void {
  for (const part of body.querySelectorAll<HTMLElement>('[style],[hidden]')) {
    // Rows, cells and list items cannot be wrapped; they just keep their style.
    if (part.matches('tr,td,th,li') || isWithin(part) || !isHidden(part)) continue;
    const line = part.closest<HTMLElement>('p,div,h1,h2,h3,h4,h5,h6');
    const isAll =
      line &&
      !containsBlocks(line) &&
      getLeaves(line).every((leaf) => part.contains(leaf) || isBlankText(leaf));
    if (isAll && line !== part && line !== body) wrapUntouched(line, 'div');
    else
      wrapUntouched(part, part.matches('p,div,h1,h2,h3,h4,h5,h6,ul,ol,table,blockquote,hr') ? 'div' : 'span');
  }
  for (const block of body.querySelectorAll<HTMLElement>('p,div,h1,h2,h3,h4,h5,h6'))
    if (isEmpty(block) && !block.matches('[data-bare],[data-untouched]') && !isWithin(block))
      if (readFormatting(block)) wrapUntouched(block, 'div');
      else if (block.parentElement?.children.length !== 1) block.remove();
}
