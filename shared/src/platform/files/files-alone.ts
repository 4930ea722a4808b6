/**
 * The files that were copied or dragged for their own sake: texts and cells bring pictures of themselves along. The plain
 * text that macOS puts beside copied files is only their names, and a picture from a web page comes with its place there.
 */
export function filesAlone({ files, types }: DataTransfer): File[] {
  const isFormatted = types.includes('text/html') || types.includes('text/rtf');
  return isFormatted && types.includes('text/plain') ? [] : [...files];
}
