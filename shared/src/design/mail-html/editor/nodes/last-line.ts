import type { Node } from '@tiptap/pm/model';

/** Blocks that Enter leaves. After others a last line is needed to go on writing. */
export const TAKE_TEXT_BELOW = ['heading', 'bulletList', 'orderedList', 'blockquote'];

/** Adds the empty last line when a mail is opened. The engine would add it with the first click, as a step to undo. */
export const withLastLine = (doc: Node): Node =>
  ['paragraph', ...TAKE_TEXT_BELOW].includes(doc.lastChild?.type.name ?? '')
    ? doc
    : doc.copy(doc.content.addToEnd(doc.type.schema.node('paragraph')));
