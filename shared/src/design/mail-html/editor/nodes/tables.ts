import { Extension, type Range } from '@tiptap/core';
import { Table, TableCell, TableHeader, TableRow } from '@tiptap/extension-table';
import type { Node } from '@tiptap/pm/model';
import { Plugin, type Transaction } from '@tiptap/pm/state';
import { CellSelection, fixTablesKey } from '@tiptap/pm/tables';
import { DeleteAcrossCells } from './delete-across-cells';
import { TableCursor } from './table-cursor';
import { toDomAttributes, type Formatting } from './block-formatting';

const MAX_SPAN = 1000;

const spanAttribute = (name: 'colspan' | 'rowspan') => ({
  default: 1,
  parseHTML: (cell: HTMLElement) =>
    Math.min(MAX_SPAN, Math.max(1, Math.trunc(Number(cell.getAttribute(name))) || 1)),
  renderHTML: (attributes: Record<string, unknown>) =>
    attributes[name] === 1 ? {} : { [name]: attributes[name] },
});
const cell = {
  addAttributes: () => ({
    colspan: spanAttribute('colspan'),
    rowspan: spanAttribute('rowspan'),
    // Required by the engine but unused; widths are part of the formatting.
    colwidth: { default: null, rendered: false, parseHTML: () => null },
  }),
};
const MailCell = TableCell.extend({
  ...cell,
  parseHTML: () => [{ tag: 'td' }],
  renderHTML: ({ HTMLAttributes }) => ['td', HTMLAttributes, 0],
});
const MailHeader = TableHeader.extend({
  ...cell,
  parseHTML: () => [{ tag: 'th' }],
  renderHTML: ({ HTMLAttributes }) => ['th', HTMLAttributes, 0],
});

const leafText = (leaf: Node): string => (leaf.type.name === 'hardBreak' ? '\n' : '');
const textOf = (box: Node): string =>
  box
    .textBetween(0, box.content.size, ' ', () => ' ')
    .replace(/\s+/g, ' ')
    .trim();

const MailTable = Table.extend({
  addAttributes: () => ({
    columns: {
      default: null,
      rendered: false,
      parseHTML: ({ dataset }) =>
        dataset['columns'] ? (JSON.parse(dataset['columns']) as Formatting[]) : null,
    },
  }),
  renderHTML({ node, HTMLAttributes }) {
    const columns = (node.attrs['columns'] as Formatting[] | null)?.map(
      (column) => ['col', toDomAttributes(column)] as const,
    );
    return [
      'table',
      HTMLAttributes,
      ...(columns ? [['colgroup', {}, ...columns] as const] : []),
      ['tbody', 0],
    ];
  },
  /** Copies cells as plain text in the format of spreadsheets: columns separated by tabs. */
  renderText: (context) => {
    const { node, pos, range } = context as typeof context & { range?: Range };
    const [from, to] = range ? [Math.max(0, range.from - pos - 1), range.to - pos - 1] : [0, Infinity];
    const isWhole = from === 0 && to >= node.content.size;
    const hasTables = node.children.some((row) =>
      row.children.some((box) => box.firstChild?.type === node.type),
    );
    return isWhole && !hasTables
      ? node.children.map((row) => row.children.map(textOf).join('\t')).join('\n')
      : node.textBetween(from, Math.min(to, node.content.size), '\n', leafText);
  },
  addKeyboardShortcuts() {
    const { Tab: _, ...keys } = this.parent?.() ?? {};
    // By default Tab adds a row in the last cell.
    return { ...keys, Tab: () => this.editor.commands.goToNextCell() };
  },
});

/**
 * Rejects invalid cell selections: in shorter rows the engine selects the whole first row instead of the missing cell.
 */
const isValidSelection = ({ selection }: Transaction): boolean =>
  !(selection instanceof CellSelection) ||
  selection.ranges.every(({ $from: { parent } }) => String(parent.type.spec['tableRole']).endsWith('cell'));

/** Preserves tables with rows of different length, to which the engine would add cells. */
const UnevenTables = Extension.create({
  name: 'unevenTables',
  addProseMirrorPlugins: () => [
    new Plugin({
      filterTransaction: (transaction) => !transaction.getMeta(fixTablesKey) && isValidSelection(transaction),
    }),
  ],
});

export const TABLES = [
  MailTable.configure({ View: null, allowTableNodeSelection: true }),
  TableRow,
  MailHeader,
  MailCell,
  UnevenTables,
  TableCursor,
  DeleteAcrossCells,
];
