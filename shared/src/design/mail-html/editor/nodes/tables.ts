import { Extension, type Range } from '@tiptap/core';
import { Table, TableCell, TableHeader, TableRow } from '@tiptap/extension-table';
import type { Node } from '@tiptap/pm/model';
import { Plugin, type Transaction } from '@tiptap/pm/state';
import { CellSelection, fixTablesKey } from '@tiptap/pm/tables';
import { BesideTables } from './beside-tables';
import { drawn, type Look } from './look';

const MOST_COLUMNS = 1000;

const spanAttribute = (name: 'colspan' | 'rowspan') => ({
  default: 1,
  parseHTML: (cell: HTMLElement) =>
    Math.min(MOST_COLUMNS, Math.max(1, Math.trunc(Number(cell.getAttribute(name))) || 1)),
  renderHTML: (attributes: Record<string, unknown>) =>
    attributes[name] === 1 ? {} : { [name]: attributes[name] },
});
const cell = {
  addAttributes: () => ({
    colspan: spanAttribute('colspan'),
    rowspan: spanAttribute('rowspan'),
    // The engine asks for it. Widths are part of the look.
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
      parseHTML: ({ dataset }) => (dataset['columns'] ? (JSON.parse(dataset['columns']) as Look[]) : null),
    },
  }),
  renderHTML({ node, HTMLAttributes }) {
    const columns = (node.attrs['columns'] as Look[] | null)?.map(
      (column) => ['col', drawn(column)] as const,
    );
    return [
      'table',
      HTMLAttributes,
      ...(columns ? [['colgroup', {}, ...columns] as const] : []),
      ['tbody', 0],
    ];
  },
  /** Cells go to programs of plain text as a spreadsheet gives them. */
  renderText: (place) => {
    const { node, pos, range } = place as typeof place & { range?: Range };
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
    // The engine's own would add a row in the last cell.
    return { ...keys, Tab: () => this.editor.commands.goToNextCell() };
  },
});

/** In a row that is shorter than the others, the engine selects the whole first row in place of the missing cell. */
const isSound = ({ selection }: Transaction): boolean =>
  !(selection instanceof CellSelection) ||
  selection.ranges.every(({ $from: { parent } }) => String(parent.type.spec['tableRole']).endsWith('cell'));

/** Keeps uneven tables as they are: the engine would add cells to them. */
const UnevenTables = Extension.create({
  name: 'unevenTables',
  addProseMirrorPlugins: () => [
    new Plugin({
      filterTransaction: (transaction) => !transaction.getMeta(fixTablesKey) && isSound(transaction),
    }),
  ],
});

export const TABLES = [
  MailTable.configure({ View: null, allowTableNodeSelection: true }),
  TableRow,
  MailHeader,
  MailCell,
  UnevenTables,
  BesideTables,
];
