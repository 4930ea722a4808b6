import { Fragment, Slice, type Node, type ResolvedPos } from '@tiptap/pm/model';
import { GAP } from './table-lines';

/** An empty line, or a line's end at either end of the text. */
const PARAGRAPH_END = /\n\s*\n|^\n|\n$/;

/**
 * Plain text from the clipboard. Lines that follow each other, as those of an address, stay one paragraph, unless the
 * stored form has a row for each. Mail programs would draw the tabs between cells as one blank.
 */
export function pastedText(text: string, place: ResolvedPos, hasRows: boolean): Slice {
  const { schema } = place.doc.type;
  const marks = place.marks();
  const lines = text.replace(/\r\n?/g, '\n').replaceAll('\t', GAP);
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

/** The texts between the breaks of a paragraph. */
function linesOf(paragraph: Node): Node[] {
  const lines: Node[][] = [[]];
  for (const node of paragraph.children)
    if (node.type.name === 'hardBreak') lines.push([]);
    else lines.at(-1)?.push(node);
  return lines.flatMap((line) => (line.length ? paragraph.copy(Fragment.from(line)) : []));
}

const isList = (block: Node | undefined): boolean => block?.firstChild?.type.name === 'listItem';

/** Lines and items that are pasted into a list are an item each of it; elsewhere a list stays one. */
export function pastedList(slice: Slice, place: ResolvedPos): Slice {
  const isInList = place.depth > 1 && place.node(-1).type.name === 'listItem';
  const blocks = slice.content.content;
  // Its first item would become a part of the line before it, and what follows a part of the last one.
  if (!isInList && blocks.length === 1 && isList(blocks[0]) && (blocks[0]?.childCount ?? 0) > 1)
    return new Slice(slice.content, 0, 0);
  if (isInList && blocks.every(isList)) return Slice.maxOpen(slice.content);
  if (!isInList || blocks.some(({ type }) => type.name !== 'paragraph')) return slice;
  const lines = blocks.flatMap(linesOf);
  if (lines.length < 2) return slice;
  const { schema } = place.doc.type;
  return new Slice(Fragment.from(lines.map((line) => schema.node('listItem', null, line))), 2, 2);
}
