import type { ClipboardEvent } from 'react';

/** Creates a paste handler that inserts `read(text)` instead of the pasted text. */
export const pasteAs = (read: (text: string) => string) => (event: ClipboardEvent) => {
  const pasted = event.clipboardData.getData('text/plain');
  const text = read(pasted);
  if (text === pasted) return;
  event.preventDefault();
  // Deprecated, but the only insertion that supports undo.
  document.execCommand('insertText', false, text);
};

/**
 * Removes surrounding spaces and replaces non-breaking ones in a pasted password: they are invisible, and mail servers
 * reject them.
 */
export const pasteSecret = pasteAs((text) => text.trim().replaceAll('\u00A0', ' '));

/** Splits cells copied from a spreadsheet into separate entries. */
export const pasteCells = (onCells: (cells: string[]) => void) => (event: ClipboardEvent) => {
  const pasted = event.clipboardData.getData('text/plain').split(/[\t\r\n]+/);
  const cells = pasted.map((cell) => cell.trim()).filter(Boolean);
  if (cells.length < 2) return;
  event.preventDefault();
  onCells(cells);
};
