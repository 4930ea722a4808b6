import type { ChainedCommands, JSONContent } from '@tiptap/core';
import { NodeSelection } from '@tiptap/pm/state';

/** Inserts a block at the selection. A selected picture or block stays: the new one comes below it. */
export const insertBlock = (chain: ChainedCommands, block: JSONContent): ChainedCommands =>
  chain.command(({ tr: { selection }, commands }) =>
    selection instanceof NodeSelection
      ? commands.insertContentAt(selection.to, block)
      : commands.insertContent(block),
  );
