import type { Node } from '@tiptap/pm/model';

/**
 * Blocks that the user can leave by pressing Enter, or that contain the whole mail. After other blocks, an empty paragraph
 * is needed at the end.
 */
export const BLOCKS_LEFT_BY_ENTER = ['heading', 'bulletList', 'orderedList', 'blockquote', 'pageFrame'];

/** Adds the empty paragraph when a mail is opened. The engine would add it on the first click, as an undo step. */
export const addTrailingParagraph = (doc: Node): Node =>
  ['paragraph', ...BLOCKS_LEFT_BY_ENTER].includes(doc.lastChild?.type.name ?? '')
    ? doc
    : doc.copy(doc.content.addToEnd(doc.type.schema.node('paragraph')));
