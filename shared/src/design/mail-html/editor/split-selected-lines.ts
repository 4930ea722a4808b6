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
    doc.nodesBetween($from.start(), $to.end(), (node, at) => {
      if (node.type.name === 'hardBreak') breaks.push(at);
    });
    const first = breaks.findLast((at) => at < from) ?? from;
    const last = breaks.find((at) => at >= to) ?? to;
    for (const at of breaks.filter((position) => position >= first && position <= last).toReversed()) {
      const previousSteps = tr.mapping.maps.length;
      tr.delete(at, at + 1).split(at);
      const mapping = tr.mapping.slice(previousSteps);
      from = mapping.map(from, at < from ? 1 : -1);
      to = mapping.map(to, at < to ? 1 : -1);
    }
    tr.setSelection(TextSelection.create(tr.doc, from, to));
    return true;
  });
