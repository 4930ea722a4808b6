import { useRef, type CSSProperties, type ReactNode } from 'react';
import { useOneTabStop } from '../controls/group';
import { GeneralHorizontalScrollView } from '../controls/scroll';
import { copyRows } from './copy-rows';
import styles from './data-table.module.css';
import { isMeantElsewhere } from './row-press';

export interface TableColumn<Row> {
  title: string;
  /** In px. */
  width: number;
  /** Takes what a wide table leaves; a number says how much of it. */
  grows?: boolean | number;
  /** For numbers. */
  isRight?: boolean;
  /** Text is cut after two lines; an element is drawn as it is. */
  cell: (row: Row) => ReactNode;
}

interface DataTableProps<Row> {
  label: string;
  /** The most important first; the first one stays in view while the others scroll. */
  columns: readonly TableColumn<Row>[];
  rows: readonly Row[];
  keyOf: (row: Row) => string | number;
  selected?: string | number | null | undefined;
  onOpen?: ((row: Row) => unknown) | undefined;
  /** In px, for long tables: rows far from view are not drawn. */
  rowHeight?: number;
  /** Between columns, in px. */
  gap?: number;
}

/** What the style sheet keeps free within the cells: at the table's edges, and beside a number. */
const INSET = 8;
const BESIDE_NUMBER = 12;

const Content = ({ content, opens }: { content: ReactNode; opens: boolean }) => {
  const text =
    typeof content === 'object' ? (
      content
    ) : (
      <span className={styles.lines} title={content?.toString()}>
        {content}
      </span>
    );
  return opens ? (
    <button type="button" className={styles.open} data-opens-row>
      {text}
    </button>
  ) : (
    text
  );
};

/** Records in columns. Narrower than these, it scrolls sideways. */
export function DataTable<Row>(props: DataTableProps<Row>) {
  const { label, columns, rows, keyOf, selected, onOpen, rowHeight, gap = 16 } = props;
  const table = useRef<HTMLDivElement>(null);
  const keys = useOneTabStop(table);
  const inset = (at: number) =>
    (at === 0 ? INSET : 0) +
    (at === columns.length - 1 ? INSET : 0) +
    (columns[at - 1]?.isRight && !columns[at]?.isRight ? BESIDE_NUMBER : 0);
  const widths = columns.map(({ width }, at) => width + inset(at));
  const look: CSSProperties & Record<`--${string}`, string> = {
    '--gap': `${gap}px`,
    '--columns': columns
      .map(({ grows }, at) => (grows ? `minmax(${widths[at]}px, ${Number(grows)}fr)` : `${widths[at]}px`))
      .join(' '),
  };
  const rowLook: CSSProperties | undefined = rowHeight
    ? { contentVisibility: 'auto', containIntrinsicBlockSize: `auto ${rowHeight}px` }
    : undefined;
  // Not as wide as its longest text would like.
  const room = {
    width: '100%',
    minWidth: widths.reduce((sum, width) => sum + width, (columns.length - 1) * gap),
  };
  const pinned: CSSProperties & Record<`--${string}`, string> = { '--pinned-width': `${widths[0] ?? 0}px` };
  return (
    <div style={pinned} onCopy={copyRows}>
      <GeneralHorizontalScrollView fadesOut contentContainerStyle={room}>
        <div ref={table} role="table" aria-label={label} className={styles.table} style={look} {...keys}>
          <div role="row" className={styles.row} data-head>
            {columns.map(({ title, isRight }) => (
              <span key={title} role="columnheader" data-right={isRight}>
                {title}
              </span>
            ))}
          </div>
          {rows.map((row) => (
            // The button in the first cell does the same by keyboard.
            // oxlint-disable-next-line jsx-a11y/click-events-have-key-events
            <div
              key={keyOf(row)}
              role="row"
              className={styles.row}
              style={rowLook}
              data-opens={onOpen ? true : undefined}
              data-selected={keyOf(row) === selected || undefined}
              onClick={(event) => (isMeantElsewhere(event) ? undefined : onOpen?.(row))}
            >
              {columns.map(({ title, isRight, cell }, at) => (
                <span key={title} role="cell" data-right={isRight}>
                  <Content content={cell(row)} opens={at === 0 && onOpen !== undefined} />
                </span>
              ))}
            </div>
          ))}
        </div>
      </GeneralHorizontalScrollView>
    </div>
  );
}
