import { isBlockElement, renameElement, unwrap } from '../dom';

const FORMATTING_ATTRIBUTES = [
  'style',
  'align',
  'width',
  'height',
  'bgcolor',
  'border',
  'role',
  'background',
];

const outsideTables = (body: HTMLElement): HTMLElement[] =>
  [...body.querySelectorAll<HTMLElement>('*')].filter((element) => !element.closest('table'));

/** Removes the formatting of pasted blocks, so that they match the text around them. Tables keep theirs. */
export function removeBlockFormatting(body: HTMLElement): void {
  for (const block of outsideTables(body))
    if (isBlockElement(block)) for (const name of FORMATTING_ATTRIBUTES) block.removeAttribute(name);
}

/**
 * Removes inline styles; must run after styles such as bold were converted to elements. Lines are marked as new, so
 * that their element depends on their new position.
 */
export function removeInlineFormatting(body: HTMLElement): void {
  for (const hidden of body.querySelectorAll('[data-untouched]')) hidden.remove();
  for (const element of outsideTables(body))
    if (element.localName === 'span') unwrap(element);
    else if (element.matches('p,[data-line]')) renameElement(element, 'p').dataset['new'] = '';
    else if (element.matches('h1,h2,h3,h4,h5,h6')) element.dataset['new'] = '';
    else if (element.localName === 'a') element.removeAttribute('style');
}
