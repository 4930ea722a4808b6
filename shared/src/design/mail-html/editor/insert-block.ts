import type { ChainedCommands, JSONContent } from '@tiptap/core';
import { NodeSelection, TextSelection } from '@tiptap/pm/state';

/**
 * Inserts a block at the selection. A selected picture or block stays: the new one comes below it. What is typed next
 * stands after a new picture; while that is selected, the first letter would take its place.
 */
export const insertBlock = (chain: ChainedCommands, block: JSONContent): ChainedCommands =>
  chain
    .command(({ tr: { selection }, commands }) =>
      selection instanceof NodeSelection
        ? commands.insertContentAt(selection.to, block)
        : commands.insertContent(block),
    )
    .command(({ tr, state: { schema } }) => {
      const { selection } = tr;
      if (!(selection instanceof NodeSelection)) return true;
      if (!tr.doc.resolve(selection.to).nodeAfter?.isTextblock)
        tr.insert(selection.to, schema.node('paragraph'));
      tr.setSelection(TextSelection.create(tr.doc, selection.to + 1));
      return true;
    });
