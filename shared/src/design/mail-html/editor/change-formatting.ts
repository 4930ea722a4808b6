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

function removeFromLines(tr: Transaction, from: number, to: number, names: RegExp): void {
  tr.doc.nodesBetween(from, to, (node, position) => {
    const formatting = node.attrs['formatting'] as Formatting | null | undefined;
    if (node.isTextblock && formatting)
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

/** Gives text the formatting that it has from its line, so that it looks the same without that. */
function copyFromLine(tr: Transaction, from: number, to: number): void {
  tr.doc.nodesBetween(from, to, (node, position, line) => {
    const formatting = line?.attrs['formatting'] as Formatting | null | undefined;
    const inherited = [...readStyle(formatting?.['style'])].filter(([name]) => TEXT_PROPERTIES.test(name));
    const mark = node.type.schema.marks['inlineStyle'];
    if (!node.isText || !inherited.length || !mark) return;
    const own = readStyle(mark.isInSet(node.marks)?.attrs['style'] as string | undefined);
    const style = writeStyle(new Map([...inherited, ...own]));
    tr.addMark(Math.max(from, position), Math.min(to, position + node.nodeSize), mark.create({ style }));
  });
}

/** Removes text formatting. Lines stay in their lists, cells and layouts. */
export const clearFormat = (chain: ChainedCommands): ChainedCommands =>
  chain.unsetAllMarks().command(({ tr, state: { schema } }) => {
    const { paragraph } = schema.nodes;
    const { empty, ranges } = tr.selection;
    for (const { $from, $to } of ranges) {
      const [from, to] = [$from.start(), $to.end()];
      if (!empty) {
        copyFromLine(tr, from, $from.pos);
        copyFromLine(tr, $to.pos, to);
      }
      removeFromLines(tr, from, to, TEXT_PROPERTIES);
      tr.doc.nodesBetween(from, to, (node, position) => {
        if (node.isTextblock && node.type !== paragraph && paragraph)
          tr.setBlockType(position, position + node.nodeSize, paragraph, ({ attrs }) => attrs);
      });
    }
    return true;
  });
