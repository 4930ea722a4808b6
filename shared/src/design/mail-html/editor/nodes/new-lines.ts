import { Extension } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import { Plugin, type Transaction } from '@tiptap/pm/state';
import { Mapping } from '@tiptap/pm/transform';
import { SIZE_PROPERTIES, removeFromStyle } from '../change-formatting';
import { readStyle, writeStyle } from '../style';
import type { Formatting } from './block-formatting';

/** Properties that a new line inherits from the line above. */
const INHERITED = /^(?:color|font-family|font-size|line-height|letter-spacing|text-transform)$/;

const getTextStyle = (line: Node): string => {
  const formatting = line.attrs['formatting'] as Formatting | null;
  return writeStyle([...readStyle(formatting?.['style'])].filter(([name]) => INHERITED.test(name)));
};

/** The lines whose style new lines may inherit; excludes tables, frames and headings. */
function linesIn(block: Node): Node[] {
  if (block.type.name === 'paragraph') return [block];
  return /(?:List|Item)$|^blockquote$/.test(block.type.name) ? block.children.flatMap(linesIn) : [];
}

/** The text style of the line above a position, or of the first line below. */
function getStyleAt(parent: Node, index: number, isNew: (line: Node) => boolean): string {
  const lines = (blocks: readonly Node[]) => blocks.flatMap(linesIn).filter((line) => !isNew(line));
  const line = lines(parent.children.slice(0, index)).at(-1) ?? lines(parent.children.slice(index))[0];
  return line ? getTextStyle(line) : '';
}

/** Whether a paragraph has the formatting of the heading above, as after pressing Enter at the end of a heading. */
const hasHeadingFormatting = (line: Node, above: Node | null | undefined): boolean =>
  line.type.name === 'paragraph' &&
  above?.type.name === 'heading' &&
  above.attrs['formatting'] === line.attrs['formatting'];

/** The ranges changed by the transactions, as positions in the current document. */
function findChangedRanges(transactions: readonly Transaction[]): { from: number; to: number }[] {
  const mapping = new Mapping();
  for (const transaction of transactions) mapping.appendMapping(transaction.mapping);
  const ranges: { from: number; to: number }[] = [];
  for (const [step, map] of mapping.maps.entries()) {
    const laterSteps = mapping.slice(step + 1);
    map.forEach((_oldStart, _oldEnd, start, end) =>
      ranges.push({ from: laterSteps.map(start, 1), to: laterSteps.map(end, -1) }),
    );
  }
  return ranges.filter(({ from, to }) => to > from);
}

/** The lines added by the transactions, with their current positions. Lines copied within the mail keep their looks. */
function findNewLines(transactions: readonly Transaction[], doc: Node): Map<Node, number> {
  const lines = new Map<Node, number>();
  for (const { from, to } of findChangedRanges(transactions))
    doc.nodesBetween(from, to, (node, position, parent, index) => {
      const above = index ? parent?.child(index - 1) : null;
      const isUnformatted = !node.attrs['formatting'] && node.attrs['tag'] === 'new';
      if (position >= from && (isUnformatted || hasHeadingFormatting(node, above))) lines.set(node, position);
    });
  return lines;
}

/** Formats pasted and inserted lines like the text above. */
export const NewLines = Extension.create({
  name: 'newLines',
  addProseMirrorPlugins() {
    const { editor } = this;
    return [
      new Plugin({
        appendTransaction: (transactions, _, { doc, tr }) => {
          if (!transactions.some(({ docChanged }) => docChanged)) return null;
          // Lines moved with the mouse keep their looks.
          if (editor.view.dragging) return null;
          // Undone and redone changes already have their formatting.
          if (transactions.some((transaction) => transaction.getMeta('history$'))) return null;
          const lines = findNewLines(transactions, doc);
          for (const [line, start] of lines) {
            const position = doc.resolve(start);
            const textStyle = getStyleAt(position.parent, position.index(), (other) => lines.has(other));
            const style =
              line.type.name === 'heading' ? removeFromStyle(textStyle, SIZE_PROPERTIES) : textStyle;
            if (style || line.attrs['formatting'])
              tr.setNodeAttribute(start, 'formatting', style ? { style } : null);
          }
          return tr.docChanged ? tr : null;
        },
      }),
    ];
  },
});
