/**
 * Returns pasted or dropped files; empty if formatted text was copied, as text and spreadsheet cells contain an image
 * of themselves. Plain text alone does not count: macOS adds the names of copied files. HTML alone does not either:
 * copied web images have it.
 */
export function getTransferredFiles({ files, types }: DataTransfer): File[] {
  const isFormatted = types.includes('text/html') || types.includes('text/rtf');
  return isFormatted && types.includes('text/plain') ? [] : [...files];
}
