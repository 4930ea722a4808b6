import { isBlank, renameElement, splitAtLineBreaks, textsIn, wrap } from '../dom';
import { styleOf } from '../style';

const INLINE_ELEMENTS = 'span,a,b,strong,i,em,small,label,button';
const displayOf = (element: Element | null): string =>
  (element && styleOf(element).get('display')?.toLowerCase()) ?? '';

const isShownAsBlock = (element: Element): boolean =>
  /^(?:block|flex|grid|list-item|table)/.test(displayOf(element)) ||
  /^(?:flex|grid)/.test(displayOf(element.parentElement));

/**
 * Converts inline elements that a web page shows as blocks. Their display is not pasted: the lines "100" and "200" would
 * become 100200.
 */
export function convertStyledBlocks(body: HTMLElement): void {
  const blocks = [...body.querySelectorAll<HTMLElement>(INLINE_ELEMENTS)].filter(
    (element) =>
      isShownAsBlock(element) &&
      [element.previousSibling, element.nextSibling].some((next) => next && !isBlank(next.textContent)),
  );
  for (const block of blocks)
    if (block.localName === 'span') renameElement(block, 'div');
    else wrap([block], body.ownerDocument.createElement('div'));
}

/** Converts the line breaks of chat messages and other text that a web page shows as typed. They would become spaces. */
export function convertTypedLines(body: HTMLElement): void {
  for (const text of textsIn(body)) {
    const styled = text.parentElement?.closest('[style*="white-space" i]');
    const isTyped = styled && /^(?:pre|break-spaces)/i.test(styleOf(styled).get('white-space') ?? '');
    // The lines of `pre` are a code block.
    if (isTyped && !styled.closest('pre')) splitAtLineBreaks(text);
  }
}
