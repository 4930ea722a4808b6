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
export function matchTextStyle(position: ResolvedPos, slice: Slice): Slice {
  const style = getStyleAt(position);
  if (!style) return slice;
  const applyStyle = (node: Node): Node => {
    if (node.isText) return findStyle(node.marks) ? node : node.mark(style.addToSet(node.marks));
    return node.type.name === 'table' ? node : node.copy(Fragment.from(node.children.map(applyStyle)));
  };
  return new Slice(Fragment.from(slice.content.content.map(applyStyle)), slice.openStart, slice.openEnd);
}
