import { isBox, renamed, unwrap } from '../dom';

const LOOKS = ['style', 'align', 'width', 'height', 'bgcolor', 'border', 'role', 'background'];

const outsideTables = (body: HTMLElement): HTMLElement[] =>
  [...body.querySelectorAll<HTMLElement>('*')].filter((element) => !element.closest('table'));

/** What is pasted looks as the text around it; only tables keep what their cells look like. */
export function plainBlocks(body: HTMLElement): void {
  for (const block of outsideTables(body))
    if (isBox(block)) for (const name of LOOKS) block.removeAttribute(name);
}

/** The same for words, once bold and the like are no styles any more. Lines are written as their new place asks for. */
export function plainWords(body: HTMLElement): void {
  for (const hidden of body.querySelectorAll('[data-untouched]')) hidden.remove();
  for (const element of outsideTables(body))
    if (element.localName === 'span') unwrap(element);
    else if (element.matches('p,[data-line]')) renamed(element, 'p').dataset['new'] = '';
    else if (element.localName === 'a') element.removeAttribute('style');
}
