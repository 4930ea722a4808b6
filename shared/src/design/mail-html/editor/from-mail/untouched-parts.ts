import { containsBlocks, isBlank, isBlankText, getLeaves, wrap } from '../dom';
import { readFormatting } from '../nodes/block-formatting';
import { addStyle, styleOf, writeStyle } from '../style';

/** Elements that count as content without any text. "data-bare" marks lines that were text without an own element. */
const CONTENT = 'br,img,hr,table,[data-bare]';
const LINES = 'p,div,h1,h2,h3,h4,h5,h6';

/** Whether the element's style makes it invisible in any way. */
export function isHidden(element: HTMLElement): boolean {
  const style = styleOf(element);
  return (
    /^none/i.test(style.get('display') ?? '') ||
    /^hidden/i.test(style.get('visibility') ?? '') ||
    ['max-height', 'opacity'].some((name) => Number.parseFloat(style.get(name) ?? '1') === 0)
  );
}

const isEmpty = (block: HTMLElement): boolean => isBlank(block.textContent) && !block.querySelector(CONTENT);

/** Wraps a part in an element that the editor treats as one piece. */
const wrapUntouched = (part: HTMLElement, name: 'div' | 'span'): void =>
  void (wrap([part], part.ownerDocument.createElement(name)).dataset['untouched'] = '');

const isInsideUntouched = (part: HTMLElement) => part.parentElement?.closest('[data-untouched]');

/** Protects hidden text and empty boxes (spacers, lines) from being edited. Removes empty blocks without a style. */
export function markUntouchedParts(body: HTMLElement): void {
  wrapHiddenParts(body);
  for (const block of body.querySelectorAll<HTMLElement>(LINES)) {
    if (!isEmpty(block) || block.matches('[data-bare],[data-untouched]') || isInsideUntouched(block))
      continue;
    if (readFormatting(block)) wrapUntouched(block, 'div');
    else if (block.parentElement?.children.length !== 1) block.remove();
  }
}

/**
 * Shows a part in Outlook, too. Buttons are often hidden there because a comment contains another form of them, but
 * comments are not preserved.
 */
function showInOutlook(part: HTMLElement): void {
  const style = styleOf(part);
  if (style.delete('mso-hide')) part.setAttribute('style', writeStyle(style));
}

function wrapHiddenParts(body: HTMLElement): void {
  for (const part of body.querySelectorAll<HTMLElement>('[style],[hidden]')) {
    // The editor only preserves the style.
    if (part.hasAttribute('hidden')) addStyle(part, 'display:none');
    if (!isHidden(part) && !isInsideUntouched(part)) showInOutlook(part);
    // Rows, cells and list items cannot be wrapped; they just keep their style.
    if (part.matches('tr,td,th,li') || isInsideUntouched(part) || !isHidden(part)) continue;
    const line = part.closest<HTMLElement>(LINES);
    const isWholeLineHidden =
      line &&
      !containsBlocks(line) &&
      getLeaves(line).every((leaf) => part.contains(leaf) || isBlankText(leaf));
    if (isWholeLineHidden && line !== part && line !== body) wrapUntouched(line, 'div');
    else wrapUntouched(part, part.matches(`${LINES},ul,ol,table,blockquote,hr`) ? 'div' : 'span');
  }
}
