import { Fragment, Slice, type Node, type ResolvedPos } from '@tiptap/pm/model';
import { GAP } from './table-lines';

/** An empty line, or a line's end at either end of the text. */
const PARAGRAPH_END = /\n\s*\n|^\n|\n$/;

/**
 * Plain text from the clipboard. Lines that follow each other, as those of an address, stay one paragraph, unless the
 * stored form has a row for each; in a list each is an item. Mail programs would draw the tabs between cells as one blank.
 */
export function pastedText(text: string, place: ResolvedPos, hasRows: boolean): Slice {
  const { schema } = place.doc.type;
  const marks = place.marks();
  const lines = text.replace(/\r\n?/g, '\n').replaceAll('\t', GAP);
  const isInList = place.depth > 1 && place.node(-1).type.name === 'listItem' && /\S\s*\n\s*\S/.test(lines);
  const paragraphs = (isInList ? lines.trim() : lines)
    .split(isInList ? /\n\s*/ : hasRows ? /\n+/ : PARAGRAPH_END)
    .map((paragraph) => {
      const content = paragraph
        .split('\n')
        .flatMap((line, index): Node[] => [
          ...(index > 0 ? [schema.node('hardBreak')] : []),
          ...(line ? [schema.text(line, marks)] : []),
        ]);
      return schema.node('paragraph', null, content);
    });
  if (!isInList) return new Slice(Fragment.from(paragraphs), 0, 0);
  const items = paragraphs.map((paragraph) => schema.node('listItem', null, paragraph));
  return new Slice(Fragment.from(items), 2, 2);
}
