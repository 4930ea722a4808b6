import { Node } from '@tiptap/core';
import { ReactNodeViewRenderer } from '@tiptap/react';
import { digitsAsSigns } from './raised-digits';
import { TableNodeView } from './TableNodeView';

const readTable = (html: string): HTMLTableElement | null =>
  new DOMParser().parseFromString(html, 'text/html').querySelector('table');

/** A table of a mail, kept as it came. */
export const RichTextTableNode = Node.create({
  name: 'table',
  group: 'block',
  atom: true,
  draggable: true,
  selectable: true,

  addAttributes: () => ({
    html: {
      default: '',
      // The engine marks the first element of what it copies.
      parseHTML: (table) => table.outerHTML.replace(/ data-pm-slice="[^"]*"/, ''),
    },
  }),
  parseHTML: () => [{ tag: 'table' }],
  renderHTML: ({ node }) => readTable(node.attrs['html'] as string) ?? ['table'],
  renderText: ({ node }) =>
    Array.from(readTable(digitsAsSigns(node.attrs['html'] as string))?.rows ?? [], (row) =>
      Array.from(row.cells, (cell) => cell.textContent.replace(/\s+/g, ' ').trim()).join('\t'),
    ).join('\n'),
  addNodeView: () => ReactNodeViewRenderer(TableNodeView),
});
