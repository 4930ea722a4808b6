import type { Node } from '@tiptap/pm/model';

/** Blocks that Enter leaves. After others a last line is needed to go on writing. */
export const TAKE_TEXT_BELOW = ['heading', 'bulletList', 'orderedList', 'blockquote'];

/** The engine would add that line with the first press, as a change to undo. */
export const withLastLine = (doc: Node): Node =>
  ['paragraph', ...TAKE_TEXT_BELOW].includes(doc.lastChild?.type.name ?? '')
    ? doc
    : doc.copy(doc.content.addToEnd(doc.type.schema.node('paragraph')));
