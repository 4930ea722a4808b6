import { Node } from '@tiptap/core';
import { ReactNodeViewRenderer } from '@tiptap/react';
import { readTable } from './kept-tables';
import { digitsAsSigns } from './raised-digits';
import { cellOf, TableNodeView } from './TableNodeView';

/** A table of a mail, kept as it came but for what is typed in its cells. */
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
    Array.from(
      readTable(digitsAsSigns(node.attrs['html'] as string).replace(/<br>/g, ' '))?.rows ?? [],
      (row) => Array.from(row.cells, (cell) => cell.textContent.replace(/\s+/g, ' ').trim()).join('\t'),
    ).join('\n'),
  addNodeView: () => (props) => {
    const view = ReactNodeViewRenderer(TableNodeView)(props);
    const stopEvent = view.stopEvent?.bind(view);
    // What is typed in a cell is none of the text around the table.
    view.stopEvent = (event) =>
      (!/^dr[ao]/.test(event.type) && cellOf(event) !== null) || (stopEvent?.(event) ?? false);
    return view;
  },
});
