/** How often a mark stands in the text; between two blanks it is none. */
function count(text: string, mark: string): number {
  let found = 0;
  for (let at = text.indexOf(mark); at >= 0; at = text.indexOf(mark, at + mark.length)) {
    if (text[at - 1] !== ' ' || text[at + mark.length] !== ' ') found += 1;
  }
  return found;
}

/** The lines above that belong to the same paragraph or item. */
const START_OF_TEXT = /^[\s\S]*\n\s*(?:\n|[-*+]\s|\d{1,9}[.)]\s)/;

/** Closes a mark that was opened on the line and not yet closed; one with nothing behind it is left out. */
function closeMark(line: string, mark: string, above: string): string {
  if (count(line, mark) % 2 === 0) return line;
  // Bold text may go over several lines: what stands here is its end.
  if (above.includes(mark) && count(above.replace(START_OF_TEXT, ''), mark) % 2 === 1) return line;
  const text = line.trimEnd();
  if (text.endsWith(mark)) return text.slice(0, -mark.length);
  // The first half of the closing mark may have arrived already.
  const half = mark.length > 1 && text.endsWith(mark[0] ?? '') ? text.slice(0, -1) : text;
  return half + mark;
}

/** "[附件](含税价，…" is a sentence. */
const HALF_LINK = /(!?)\[([^\]]*)\]\([^)，。；：、（）！？]*$/;
/** What may become the marker of a list, a heading, a quote, a rule, a fence; or a tag, a label, a formula. */
const MARKER_ONLY = /^\s*(?:[-*+=_#>`~]+|\d{1,3}[.)]?)\s*$/;
const HALF_TAG = /<\/?[a-z][^<>]*$|<$/i;
const HALF_LABEL = /!?\[(?=[^\]]*$)/;
/** Its address may follow. */
const LABEL = /(!?)\[([^\]]+)\]$/;
const HALF_FORMULA = /(?:\\[([]|\$\$?(?=[\\a-zA-Z{(]))[^$\u4E00-\u9FFF]*\$?$/;

/**
 * The last line of a text that is still arriving, as it will probably read once it is complete: no bare asterisks and half
 * addresses flash past, and signs that say nothing yet are held back.
 */
export function closeOpenMarks(source: string): string {
  const start = source.lastIndexOf('\n') + 1;
  const above = source.slice(0, start);
  let line = source.slice(start);
  if (MARKER_ONLY.test(line)) return source.slice(0, Math.max(0, start - 1));
  if (count(line, '`') % 2 === 0) line = line.replace(HALF_TAG, '');
  if (count(line, '$') % 2 === 1 || count(line, '$$') % 2 === 1 || /\\[([][^)\]]*$/.test(line))
    line = line.replace(HALF_FORMULA, '');
  // The first half of an opening "**".
  if (line.endsWith('*') && count(line, '*') % 2 === 1) line = line.slice(0, -1);
  if (!/[`*~[]/.test(line)) return above + line;
  if (count(line, '`') % 2 === 1 && !line.includes('``')) return above + closeMark(line, '`', above);
  line = line.replace(HALF_LINK, (_, image: string, label: string) => (image ? '' : label));
  if (count(line, '`') === 0)
    line = line
      .replace(HALF_LABEL, '')
      .replace(LABEL, (_, image: string, label: string) => (image ? '' : label));
  for (const mark of ['~~', '**']) line = closeMark(line, mark, above);
  return above + line;
}
