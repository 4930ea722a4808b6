import type { ChainedCommands } from '@tiptap/core';
import type { Transaction } from '@tiptap/pm/state';
import type { Look } from './nodes/look';
import { readStyle, writeStyle } from './style';

/** The properties of letters; others place their line. */
const OF_TEXT =
  /^(?:color|background-color|font.*|line-height|letter-spacing|text-(?:transform|decoration.*|shadow)|vertical-align)$/;
/** Headings have sizes of their own. */
export const OF_SIZE = /^(?:font-size|line-height)$/;

export const styleWithout = (style: string | undefined, names: RegExp): string =>
  writeStyle([...readStyle(style)].filter(([name]) => !names.test(name)));

function lookWithout({ style, ...look }: Look, names: RegExp): Look {
  const rest = styleWithout(style, names);
  return rest ? { ...look, style: rest } : look;
}

/** A range of the selection, and whether it holds its lines as a whole. */
const rangesOf = ({ selection }: Transaction) =>
  selection.ranges.map(({ $from, $to }) => {
    const isWhole = selection.empty || ($from.parentOffset === 0 && $to.pos === $to.end());
    return { from: $from.start(), to: $to.end(), isWhole };
  });

function dropFromLines(tr: Transaction, from: number, to: number, names: RegExp): void {
  tr.doc.nodesBetween(from, to, (node, at) => {
    const look = node.attrs['look'] as Look | null | undefined;
    if (node.isTextblock && look) tr.setNodeAttribute(at, 'look', lookWithout(look, names));
  });
}

/** A heading has sizes of its own, and does not keep those of the text that it was. */
export const withoutSizes = (chain: ChainedCommands): ChainedCommands =>
  chain.command(({ tr }) => {
    for (const { from, to } of rangesOf(tr)) {
      dropFromLines(tr, from, to, OF_SIZE);
      tr.doc.nodesBetween(from, to, (node, at) => {
        const mark = node.marks.find(({ type }) => type.name === 'look');
        if (!mark) return;
        const style = styleWithout(mark.attrs['style'] as string, OF_SIZE);
        tr.removeMark(at, at + node.nodeSize, mark);
        if (style) tr.addMark(at, at + node.nodeSize, mark.type.create({ style }));
      });
    }
    return true;
  });

/** Removes the formats of letters. Their lines stay in lists, cells and beside logos. */
export const clearFormat = (chain: ChainedCommands): ChainedCommands =>
  chain.unsetAllMarks().command(({ tr, state: { schema } }) => {
    const { paragraph } = schema.nodes;
    for (const { from, to, isWhole } of rangesOf(tr)) {
      // The rest of a line keeps its look.
      if (isWhole) dropFromLines(tr, from, to, OF_TEXT);
      tr.doc.nodesBetween(from, to, (node, at) => {
        if (node.isTextblock && node.type !== paragraph && paragraph)
          tr.setBlockType(at, at + node.nodeSize, paragraph, ({ attrs }) => attrs);
      });
    }
    return true;
  });
