import { Fragment, Slice, type Mark, type Node, type ResolvedPos } from '@tiptap/pm/model';

const lookAmong = (marks: readonly Mark[]): Mark | undefined =>
  marks.find(({ type }) => type.name === 'look');

/** The look of the words before a place; in an empty line, of those that end the line above. */
function lookAt(place: ResolvedPos): Mark | undefined {
  if (place.parent.childCount || place.depth === 0) return lookAmong(place.marks());
  const above = place.node(-1).maybeChild(place.index(-1) - 1);
  return lookAmong(above?.lastChild?.marks ?? []);
}

/** Pasted words look like the words before them, unless they bring a look of their own. */
export function inLookOf(place: ResolvedPos, slice: Slice): Slice {
  const look = lookAt(place);
  if (!look) return slice;
  const dress = (node: Node): Node => {
    if (node.isText) return lookAmong(node.marks) ? node : node.mark(look.addToSet(node.marks));
    return node.type.name === 'table' ? node : node.copy(Fragment.from(node.children.map(dress)));
  };
  return new Slice(Fragment.from(slice.content.content.map(dress)), slice.openStart, slice.openEnd);
}
