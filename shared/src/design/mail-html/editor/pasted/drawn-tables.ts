import { styleOf } from '../style';

const isDrawn = (element: Element): boolean =>
  [...styleOf(element)].some(
    ([name, value]) => name.startsWith('border') && /\b(?:solid|dashed|dotted|double)\b/i.test(value),
  );
/** After its own declarations: those of a spreadsheet say that there is no line. */
const addStyle = (element: Element, style: string): void => {
  const own = (element.getAttribute('style') ?? '').trim().replace(/;$/, '');
  element.setAttribute('style', own ? `${own};${style}` : style);
};

/**
 * Spreadsheets and web pages draw their tables by style sheets, which do not come along: without lines and distances of
 * their own, cells would stand close together in the mail.
 */
export function drawTables(body: HTMLElement): void {
  for (const paragraph of body.querySelectorAll<HTMLElement>('table p'))
    if (!paragraph.style.margin) addStyle(paragraph, 'margin:0');
  for (const table of body.querySelectorAll('table')) {
    const cells = [...table.querySelectorAll('td, th')];
    if (Number(table.getAttribute('border')) > 0 || [table, ...cells].some(isDrawn)) continue;
    addStyle(table, 'border-collapse:collapse');
    for (const cell of cells) addStyle(cell, 'border:1px solid #bfbfbf;padding:4px 8px');
  }
}
