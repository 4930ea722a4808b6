import { styleOf } from '../style';

const hasBorder = (element: Element): boolean =>
  [...styleOf(element)].some(
    ([name, value]) => name.startsWith('border') && /\b(?:solid|dashed|dotted|double)\b/i.test(value),
  );
/** Appends declarations, to override those of spreadsheets, which disable borders. */
const appendStyle = (element: Element, style: string): void => {
  const own = (element.getAttribute('style') ?? '').trim().replace(/;$/, '');
  element.setAttribute('style', own ? `${own};${style}` : style);
};

/**
 * Adds borders and padding to tables without borders: spreadsheets and web pages define them in style sheets, which are
 * not pasted.
 */
export function addTableBorders(body: HTMLElement): void {
  for (const paragraph of body.querySelectorAll<HTMLElement>('table p'))
    if (!paragraph.style.margin) appendStyle(paragraph, 'margin:0');
  for (const table of body.querySelectorAll('table')) {
    const cells = [...table.querySelectorAll('td, th')];
    if (Number(table.getAttribute('border')) > 0 || [table, ...cells].some(hasBorder)) continue;
    appendStyle(table, 'border-collapse:collapse');
    for (const cell of cells) appendStyle(cell, 'border:1px solid #bfbfbf;padding:4px 8px');
  }
}
