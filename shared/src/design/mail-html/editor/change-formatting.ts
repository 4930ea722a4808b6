import type { ChainedCommands } from '@tiptap/core';
import type { Transaction } from '@tiptap/pm/state';
import type { Formatting } from './nodes/block-formatting';
import { readStyle, writeStyle } from './style';

/** CSS properties of text, in contrast to those of its line. */
const TEXT_PROPERTIES =
  /^(?:color|background-color|font.*|line-height|letter-spacing|text-(?:transform|decoration.*|shadow)|vertical-align)$/;
/** Removed from headings, which define their own size. */
export const SIZE_PROPERTIES = /^(?:font-size|line-height)$/;

export const removeFromStyle = (style: string | undefined, names: RegExp): string =>
  writeStyle([...readStyle(style)].filter(([name]) => !names.test(name)));

function removeFromFormatting({ style, ...others }: Formatting, names: RegExp): Formatting {
  const rest = removeFromStyle(style, names);
  return rest ? { ...others, style: rest } : others;
}

/** The lines of each selected range. */
const getLineRanges = ({ selection }: Transaction) =>
  selection.ranges.map(({ $from, $to }) => ({ from: $from.start(), to: $to.end() }));

function removeFromLines(
  tr: Transaction,
  from: number,
  to: number,
  names: RegExp,
  isAffected = (_start: number, _end: number) => true,
): void {
  tr.doc.nodesBetween(from, to, (node, position) => {
    const formatting = node.attrs['formatting'] as Formatting | null | undefined;
    if (node.isTextblock && formatting && isAffected(position + 1, position + node.nodeSize - 1))
      tr.setNodeAttribute(position, 'formatting', removeFromFormatting(formatting, names));
  });
}

/** Removes font sizes from the selected lines, which would override the size of a heading. */
export const removeSizes = (chain: ChainedCommands): ChainedCommands =>
  chain.command(({ tr }) => {
    for (const { from, to } of getLineRanges(tr)) {
      removeFromLines(tr, from, to, SIZE_PROPERTIES);
      tr.doc.nodesBetween(from, to, (node, position) => {
        const mark = node.marks.find(({ type }) => type.name === 'inlineStyle');
        if (!mark) return;
        const style = removeFromStyle(mark.attrs['style'] as string, SIZE_PROPERTIES);
        tr.removeMark(position, position + node.nodeSize, mark);
        if (style) tr.addMark(position, position + node.nodeSize, mark.type.create({ style }));
      });
    }
    return true;
  });

/** Removes text formatting. Lines stay in their lists, cells and layouts. */
export const clearFormat = (chain: ChainedCommands): ChainedCommands =>
  chain.unsetAllMarks().command(({ tr, state: { schema } }) => {
    const { paragraph } = schema.nodes;
    const { selection } = tr;
    // The formatting of a partially selected line also applies to the rest of it.
    const isWhole = (start: number, end: number) =>
      selection.empty || selection.ranges.some(({ $from, $to }) => $from.pos <= start && end <= $to.pos);
    for (const { from, to } of getLineRanges(tr)) {
      removeFromLines(tr, from, to, TEXT_PROPERTIES, isWhole);
      tr.doc.nodesBetween(from, to, (node, position) => {
        if (node.isTextblock && node.type !== paragraph && paragraph)
          tr.setBlockType(position, position + node.nodeSize, paragraph, ({ attrs }) => attrs);
      });
    }
    return true;
  });
