import { Fragment, Slice, type Mark, type Node, type ResolvedPos } from '@tiptap/pm/model';

const findStyle = (marks: readonly Mark[]): Mark | undefined =>
  marks.find(({ type }) => type.name === 'inlineStyle');

/** The inline style of the text before a position; in an empty line, that of the end of the line above. */
function getStyleAt(position: ResolvedPos): Mark | undefined {
  if (position.parent.childCount || position.depth === 0) return findStyle(position.marks());
  const above = position.node(-1).maybeChild(position.index(-1) - 1);
  return findStyle(above?.lastChild?.marks ?? []);
}

/** Applies the style of the text before the position to pasted text without its own style. */
function matchTextStyle(position: ResolvedPos, slice: Slice): Slice {
  const style = getStyleAt(position);
  if (!style) return slice;
  const applyStyle = (node: Node): Node => {
    if (node.isText) return findStyle(node.marks) ? node : node.mark(style.addToSet(node.marks));
    return node.type.name === 'table' ? node : node.copy(Fragment.from(node.children.map(applyStyle)));
  };
  return new Slice(Fragment.from(slice.content.content.map(applyStyle)), slice.openStart, slice.openEnd);
}

const isTable = (node: Node | null): boolean => node?.type.name === 'table';

/** Removes the cell or frame around copied lines of which only a part was selected. */
function unwrapLines(slice: Slice): Slice {
  let { content, openStart, openEnd } = slice;
  let box = content.firstChild;
  while (openStart > 1 && openEnd > 1 && content.childCount === 1 && box && !box.type.name.endsWith('List')) {
    content = box.content;
    box = content.firstChild;
    openStart -= 1;
    openEnd -= 1;
  }
  // Otherwise several cells are selected.
  return box?.type.isInGroup('block') ? new Slice(content, openStart, openEnd) : slice;
}

/** Separates copied lines and tables from their surroundings, and from the text around the place where they are pasted. */
export function detachCopied(slice: Slice): Slice {
  const { content, openStart, openEnd } = unwrapLines(slice);
  return new Slice(
    content,
    isTable(content.firstChild) ? 0 : openStart,
    isTable(content.lastChild) ? 0 : openEnd,
  );
}

/** Whether content was copied within the mail; all other pasted lines are marked as new. */
function isFromMail(slice: Slice): boolean {
  let isCopied = false;
  slice.content.descendants(({ attrs }) => {
    isCopied ||= 'tag' in attrs && attrs['tag'] !== 'new';
    return !isCopied;
  });
  return isCopied;
}

/** Formats pasted text like the text before the position. Lines copied within the mail keep their looks. */
export function matchLooks(position: ResolvedPos, slice: Slice): Slice {
  const { content, openStart, openEnd } = slice;
  const isInEmptyLine = position.parent.isTextblock && position.parent.childCount === 0;
  if (!isFromMail(slice) || (content.childCount === 1 && !isInEmptyLine))
    return matchTextStyle(position, slice);
  // A closed line replaces the empty one, whose formatting it would get otherwise.
  const isLine = isInEmptyLine && openStart === 1;
  return isLine ? new Slice(content, 0, content.childCount === 1 ? 0 : openEnd) : slice;
}
