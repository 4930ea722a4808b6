import { Fragment, Slice, type Node, type ResolvedPos } from '@tiptap/pm/model';
import { limitMarks } from '@/platform/limit-marks';
import { GAP } from './flatten-tables';

/** An empty line, or a line break at the start or end of the text. */
const PARAGRAPH_END = /\n\s*\n|^\n|\n$/;

/** The editor needs seconds for tens of thousands of lines. */
const MAX_LINES = 6000;

/** Joins the lines after the first thousands to one. */
function limitLines(text: string): string {
  let count = 0;
  return text.replace(/\n/g, (line) => ((count += 1) > MAX_LINES ? ' ' : line));
}

/**
 * Parses plain text from the clipboard. Consecutive lines, such as those of an address, become one paragraph, unless
 * the stored format has a row for each line. Tabs are replaced, as mail programs show them as a single space.
 */
export function parsePastedText(text: string, position: ResolvedPos, hasRows: boolean): Slice {
  const { schema } = position.doc.type;
  const marks = position.marks();
  const lines = limitLines(limitMarks(text).replace(/\r\n?/g, '\n')).replaceAll('\t', GAP);
  const paragraphs = lines.split(hasRows ? /\n+/ : PARAGRAPH_END).map((paragraph) => {
    const content = paragraph
      .split('\n')
      .flatMap((line, index): Node[] => [
        ...(index > 0 ? [schema.node('hardBreak')] : []),
        ...(line ? [schema.text(line, marks)] : []),
      ]);
    return schema.node('paragraph', null, content);
  });
  return new Slice(Fragment.from(paragraphs), 0, 0);
}

/** Splits a paragraph at its line breaks. */
function splitLines(paragraph: Node): Node[] {
  const lines: Node[][] = [[]];
  for (const node of paragraph.children)
    if (node.type.name === 'hardBreak') lines.push([]);
    else lines.at(-1)?.push(node);
  return lines.flatMap((line) => (line.length ? paragraph.copy(Fragment.from(line)) : []));
}

const isList = (block: Node | undefined): boolean => block?.firstChild?.type.name === 'listItem';

/** Converts lines and items pasted into a list to items of that list; elsewhere a pasted list stays a separate list. */
export function adaptPastedList(slice: Slice, position: ResolvedPos): Slice {
  const isInList = position.depth > 1 && position.node(-1).type.name === 'listItem';
  const blocks = slice.content.content;
  // A closed slice: otherwise the first and last item would be joined with the text around them.
  if (!isInList && blocks.length === 1 && isList(blocks[0]) && (blocks[0]?.childCount ?? 0) > 1)
    return new Slice(slice.content, 0, 0);
  if (isInList && blocks.every(isList)) return Slice.maxOpen(slice.content);
  if (!isInList || blocks.some(({ type }) => type.name !== 'paragraph')) return slice;
  const lines = blocks.flatMap(splitLines);
  if (lines.length < 2) return slice;
  const { schema } = position.doc.type;
  return new Slice(Fragment.from(lines.map((line) => schema.node('listItem', null, line))), 2, 2);
}
