/** Counts a mark such as "**"; surrounded by spaces it is plain text. */
function count(text: string, mark: string): number {
  let total = 0;
  for (
    let position = text.indexOf(mark);
    position >= 0;
    position = text.indexOf(mark, position + mark.length)
  ) {
    if (text[position - 1] !== ' ' || text[position + mark.length] !== ' ') total += 1;
  }
  return total;
}

/** Matches everything before the current paragraph or list item. */
const BEFORE_PARAGRAPH = /^[\s\S]*\n\s*(?:\n|[-*+]\s|\d{1,9}[.)]\s)/;

/** Closes a mark that is open at the end of the line; removes it if no text follows. */
function closeMark(line: string, mark: string, above: string): string {
  if (count(line, mark) % 2 === 0) return line;
  // The mark closes bold text that was opened on a previous line.
  if (above.includes(mark) && count(above.replace(BEFORE_PARAGRAPH, ''), mark) % 2 === 1) return line;
  const text = line.trimEnd();
  if (text.endsWith(mark)) return text.slice(0, -mark.length);
  // Removes a partially received closing mark.
  const content = mark.length > 1 && text.endsWith(mark[0] ?? '') ? text.slice(0, -1) : text;
  return content + mark;
}

/** An incomplete link; "[附件](含税价，…" is plain text. */
const PARTIAL_LINK = /(!?)\[([^\]]*)\]\([^)，。；：、（）！？]*$/;
/** A line that may become a list item, heading, quote, rule or fence. */
const MARKER_ONLY = /^\s*(?:[-*+=_#>`~]+|\d{1,3}[.)]?)\s*$/;
const PARTIAL_TAG = /<\/?[a-z][^<>]*$|<$/i;
const PARTIAL_LABEL = /!?\[(?=[^\]]*$)/;
/** A link label whose address may follow. */
const LABEL = /(!?)\[([^\]]+)\]$/;
const PARTIAL_FORMULA = /(?:\\[([]|\$\$?(?=[\\a-zA-Z{(]))[^$\u4E00-\u9FFF]*\$?$/;

/**
 * Completes the last line of a streaming text, so that incomplete syntax (asterisks, partial addresses) is never
 * visible.
 */
export function closeOpenMarks(source: string): string {
  const start = source.lastIndexOf('\n') + 1;
  const above = source.slice(0, start);
  let line = source.slice(start);
  if (MARKER_ONLY.test(line)) return source.slice(0, Math.max(0, start - 1));
  if (count(line, '`') % 2 === 0) line = line.replace(PARTIAL_TAG, '');
  if (count(line, '$') % 2 === 1 || count(line, '$$') % 2 === 1 || /\\[([][^)\]]*$/.test(line))
    line = line.replace(PARTIAL_FORMULA, '');
  // A partially received opening "**".
  if (line.endsWith('*') && count(line, '*') % 2 === 1) line = line.slice(0, -1);
  if (!/[`*~[]/.test(line)) return above + line;
  if (count(line, '`') % 2 === 1 && !line.includes('``')) return above + closeMark(line, '`', above);
  line = line.replace(PARTIAL_LINK, (_, image: string, label: string) => (image ? '' : label));
  if (count(line, '`') === 0)
    line = line
      .replace(PARTIAL_LABEL, '')
      .replace(LABEL, (_, image: string, label: string) => (image ? '' : label));
  for (const mark of ['~~', '**']) line = closeMark(line, mark, above);
  return above + line;
}
