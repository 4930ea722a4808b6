import type { ClipboardEvent } from 'react';

/** For a field that takes some pasted texts in another form; what is typed stays as it is. */
export const pasteAs = (read: (text: string) => string) => (event: ClipboardEvent) => {
  const pasted = event.clipboardData.getData('text/plain');
  const text = read(pasted);
  if (text === pasted) return;
  event.preventDefault();
  // The only way that can be undone like typing.
  document.execCommand('insertText', false, text);
};

/** Blanks around a secret, and those of web pages within it, are seen by nobody and refused by every mail server. */
export const pasteSecret = pasteAs((text) => text.trim().replaceAll('\u00A0', ' '));

/** For a list of entries: a column copied from a spreadsheet would become one long entry. */
export const pasteCells = (take: (cells: string[]) => void) => (event: ClipboardEvent) => {
  const pasted = event.clipboardData.getData('text/plain').split(/[\t\r\n]+/);
  const cells = pasted.map((cell) => cell.trim()).filter(Boolean);
  if (cells.length < 2) return;
  event.preventDefault();
  take(cells);
};
