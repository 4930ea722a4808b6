import type { ChainedCommands } from '@tiptap/core';
import { TextSelection } from '@tiptap/pm/state';

/**
 * Splits the selected lines into separate paragraphs, so that list and heading buttons do not affect the lines around
 * them.
 */
export const splitSelectedLines = (chain: ChainedCommands): ChainedCommands =>
  chain.command(({ tr }) => {
    const { selection, doc } = tr;
    const { $from, $to } = selection;
    if (!(selection instanceof TextSelection) || $from.node(-1).type.name === 'listItem') return true;
    let { from, to } = selection;
    const breaks: number[] = [];
    doc.nodesBetween($from.start(), $to.end(), (node, position) => {
      if (node.type.name === 'hardBreak') breaks.push(position);
    });
    const first = breaks.findLast((position) => position < from) ?? from;
    const last = breaks.find((position) => position >= to) ?? to;
    for (const lineBreak of breaks.filter((position) => position >= first && position <= last).toReversed()) {
      const previousSteps = tr.mapping.maps.length;
      tr.delete(lineBreak, lineBreak + 1).split(lineBreak);
      const mapping = tr.mapping.slice(previousSteps);
      from = mapping.map(from, lineBreak < from ? 1 : -1);
      to = mapping.map(to, lineBreak < to ? 1 : -1);
    }
    tr.setSelection(TextSelection.create(tr.doc, from, to));
    return true;
  });
