import { Extension } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import { Plugin, type Transaction } from '@tiptap/pm/state';
import { OF_SIZE, styleWithout } from '../change-looks';
import { readStyle, writeStyle } from '../style';
import type { Look } from './look';

/** Properties that a new line takes from the line above. */
const SHARED = /^(?:color|font-family|font-size|line-height|letter-spacing|text-transform)$/;

const textLook = (line: Node): string => {
  const look = line.attrs['look'] as Look | null;
  return writeStyle([...readStyle(look?.['style'])].filter(([name]) => SHARED.test(name)));
};

/** The lines that new ones are styled after: not those of tables, frames and headings. */
function linesIn(block: Node): Node[] {
  if (block.type.name === 'paragraph') return [block];
  return /(?:List|Item)$|^blockquote$/.test(block.type.name) ? block.children.flatMap(linesIn) : [];
}

/** The look of the line above a place, else of the first one below it. */
function lookAt(parent: Node, index: number, isNew: (line: Node) => boolean): string {
  const lines = (blocks: readonly Node[]) => blocks.flatMap(linesIn).filter((line) => !isNew(line));
  const line = lines(parent.children.slice(0, index)).at(-1) ?? lines(parent.children.slice(index))[0];
  return line ? textLook(line) : '';
}

/** Enter at the end of a heading gives the next paragraph the look of the heading. */
const hasLookOfHeading = (line: Node, above: Node | null | undefined): boolean =>
  line.type.name === 'paragraph' &&
  above?.type.name === 'heading' &&
  above.attrs['look'] === line.attrs['look'];

/** The blocks that a change has brought, with their places by now. */
function newLines(transactions: readonly Transaction[], doc: Node): Map<Node, number> {
  const lines = new Map<Node, number>();
  for (const [index, { mapping }] of transactions.entries())
    for (const [step, map] of mapping.maps.entries())
      map.forEach((_from, _to, start, end) => {
        const later = [mapping.slice(step + 1), ...transactions.slice(index + 1).map((next) => next.mapping)];
        const [from, to] = [
          later.reduce((at, change) => change.map(at, 1), start),
          later.reduce((at, change) => change.map(at, -1), end),
        ];
        if (to > from)
          doc.nodesBetween(from, to, (node, at, parent, place) => {
            const above = place ? parent?.child(place - 1) : null;
            if (node.isTextblock && at >= from && (!node.attrs['look'] || hasLookOfHeading(node, above)))
              lines.set(node, at);
          });
      });
  return lines;
}

/** Lines that are pasted or inserted look as the text above them. */
export const NewLines = Extension.create({
  name: 'newLines',
  addProseMirrorPlugins: () => [
    new Plugin({
      appendTransaction: (transactions, _, { doc, tr }) => {
        if (!transactions.some(({ docChanged }) => docChanged)) return null;
        // What is undone or redone has its look already.
        if (transactions.some((transaction) => transaction.getMeta('history$'))) return null;
        const lines = newLines(transactions, doc);
        for (const [line, at] of lines) {
          const place = doc.resolve(at);
          const look = lookAt(place.parent, place.index(), (other) => lines.has(other));
          const style = line.type.name === 'heading' ? styleWithout(look, OF_SIZE) : look;
          if (style || line.attrs['look']) tr.setNodeAttribute(at, 'look', style ? { style } : null);
        }
        return tr.docChanged ? tr : null;
      },
    }),
  ],
});
