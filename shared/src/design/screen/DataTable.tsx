import { useRef, type CSSProperties, type ReactNode } from 'react';
import { useOneTabStop } from '../controls/group';
import { GeneralHorizontalScrollView } from '../controls/scroll';
import { copyRows } from './copy-rows';
import styles from './data-table.module.css';
import { isPressOnControl } from './row-press';

export interface TableColumn<Row> {
  title: string;
  /** In px. */
  width: number;
  /** Whether the column grows with the table; a number is its flex factor. */
  grows?: boolean | number;
  /** Right-aligned, for numbers. */
  isRight?: boolean;
  /** Text is truncated after two lines; elements are rendered unchanged. */
  cell: (row: Row) => ReactNode;
}

interface DataTableProps<Row> {
  label: string;
  /** In order of importance; the first column stays visible while the others scroll. */
  columns: readonly TableColumn<Row>[];
  rows: readonly Row[];
  keyOf: (row: Row) => string | number;
  selected?: string | number | null | undefined;
  onOpen?: ((row: Row) => unknown) | undefined;
  /** Estimated height in px; set it for long tables to skip the layout of distant rows. */
  rowHeight?: number;
  /** Between columns, in px. */
  gap?: number;
}

/** Cell padding as in the style sheet: at the edges of the table, and after a right-aligned column. */
const EDGE_PADDING = 8;
const PADDING_AFTER_NUMBER = 12;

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

/** A table that scrolls horizontally if its columns do not fit. */
export function DataTable<Row>(props: DataTableProps<Row>) {
  const { label, columns, rows, keyOf, selected, onOpen, rowHeight, gap = 16 } = props;
  const table = useRef<HTMLDivElement>(null);
  const keys = useOneTabStop(table);
  const paddingOf = (index: number) =>
    (index === 0 ? EDGE_PADDING : 0) +
    (index === columns.length - 1 ? EDGE_PADDING : 0) +
    (columns[index - 1]?.isRight && !columns[index]?.isRight ? PADDING_AFTER_NUMBER : 0);
  const widths = columns.map(({ width }, index) => width + paddingOf(index));
  const tableStyle: CSSProperties & Record<`--${string}`, string> = {
    '--gap': `${gap}px`,
    '--columns': columns
      .map(({ grows }, index) =>
        grows ? `minmax(${widths[index]}px, ${Number(grows)}fr)` : `${widths[index]}px`,
      )
      .join(' '),
  };
  const rowStyle: CSSProperties | undefined = rowHeight
    ? { contentVisibility: 'auto', containIntrinsicBlockSize: `auto ${rowHeight}px` }
    : undefined;
  // Explicit widths, as the content would otherwise grow with its longest text.
  const contentStyle = {
    width: '100%',
    minWidth: widths.reduce((sum, width) => sum + width, (columns.length - 1) * gap),
  };
  const pinned: CSSProperties & Record<`--${string}`, string> = { '--pinned-width': `${widths[0] ?? 0}px` };
  return (
    <div style={pinned} onCopy={copyRows}>
      <GeneralHorizontalScrollView fadesOut contentContainerStyle={contentStyle}>
        <div
          ref={table}
          role="table"
          aria-label={label}
          className={styles.table}
          style={tableStyle}
          {...keys}
        >
          <div role="row" className={styles.row} data-head>
            {columns.map(({ title, isRight }) => (
              <span key={title} role="columnheader" data-right={isRight}>
                {title}
              </span>
            ))}
          </div>
          {rows.map((row) => (
            // The keyboard equivalent is the button in the first cell.
            // oxlint-disable-next-line jsx-a11y/click-events-have-key-events
            <div
              key={keyOf(row)}
              role="row"
              className={styles.row}
              style={rowStyle}
              data-opens={onOpen ? true : undefined}
              data-selected={keyOf(row) === selected || undefined}
              onClick={(event) => (isPressOnControl(event) ? undefined : onOpen?.(row))}
            >
              {columns.map(({ title, isRight, cell }, index) => (
                <span key={title} role="cell" data-right={isRight}>
                  <Content content={cell(row)} opens={index === 0 && onOpen !== undefined} />
                </span>
              ))}
            </div>
          ))}
        </div>
      </GeneralHorizontalScrollView>
    </div>
  );
}
