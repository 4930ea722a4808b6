import { memo, useMemo } from 'react';
import { alignment } from './blocks';
import { closeOpenMarks } from './close-open-marks';
import { copyTable } from './copy-selection';
import { renderInlineTokens } from './inline';
import { GROWING_PIECE_STYLE } from './markdown-style';
import styles from './markdown.module.css';
import { parseInline, type Links } from './parse';
import { readAlign, splitRow, type Align } from './table-row';
import { useColumnWidths } from './use-column-widths';

interface RowProps {
  line: string;
  aligns: readonly Align[];
  links: Links;
  element: 'th' | 'td';
  /**
   * The table is long enough to be split into several `<table>` elements (at the `cuts` of its block). Explicit roles make
   * them one table for screen readers.
   */
  isSplittable: boolean;
}

const ROW = { role: 'row' };
const ROW_GROUP = { role: 'rowgroup' };
const PRESENTATION = { role: 'presentation' };
/** Longer tables get these roles before the first split; adding them later would render all rows again. */
const MIN_SPLIT_LENGTH = 500;
/** The assumed height of a row until it was laid out. */
const ESTIMATED_ROW_HEIGHT = 40;

const Row = memo(function Row({ line, aligns, links, element: Cell, isSplittable }: RowProps) {
  const role = isSplittable ? { role: Cell === 'th' ? 'columnheader' : 'cell' } : undefined;
  const cells = splitRow(line);
  // A "|" in a name ("Acme | LED") results in an additional cell, which must be shown as well.
  const count = Math.max(aligns.length, cells.findLastIndex(Boolean) + 1);
  const rendered = [];
  for (let index = 0; index < count; index += 1)
    rendered.push(
      <Cell key={index} {...role} style={alignment(aligns[index])}>
        {renderInlineTokens(parseInline(cells[index] ?? '', links))}
      </Cell>,
    );
  return <tr {...(isSplittable ? ROW : undefined)}>{rendered}</tr>;
});

interface RowsProps extends Omit<RowProps, 'line' | 'element'> {
  text: string;
}

const Rows = memo(function Rows({ text, ...row }: RowsProps) {
  return (
    <tbody {...(row.isSplittable ? ROW_GROUP : undefined)}>
      {text.split('\n').map((line, index) => line && <Row key={index} line={line} {...row} element="td" />)}
    </tbody>
  );
});

interface ContinuationProps extends RowsProps {
  widths: readonly number[];
  isLast: boolean;
}

/** Further rows of a long table, as a separate `<table>`: it can skip layout outside of the view, table rows cannot. */
const Continuation = memo(({ widths, isLast, ...rows }: ContinuationProps) => {
  const width = widths.reduce((sum, column) => sum + column, 0) || undefined;
  const height = rows.text.trimEnd().split('\n').length * ESTIMATED_ROW_HEIGHT;
  const size = isLast ? GROWING_PIECE_STYLE : { containIntrinsicSize: `auto ${height}px` };
  return (
    <div className={styles.tablePiece} style={{ width, ...size }}>
      <table role="presentation">
        <colgroup>
          {widths.map((column, index) => (
            <col key={index} style={{ width: column }} />
          ))}
        </colgroup>
        <Rows {...rows} />
      </table>
    </div>
  );
});
Continuation.displayName = 'Continuation';

interface TableProps {
  source: string;
  cuts: readonly number[];
  links: Links;
  isStreaming: boolean;
}

export function TableBlock({ source, cuts, links, isStreaming }: TableProps) {
  const isSplittable = source.length > MIN_SPLIT_LENGTH;
  const { table, widths } = useColumnWidths(isSplittable);
  const endOfLine = (from: number) => {
    const end = source.indexOf('\n', from);
    return end < 0 ? source.length : end;
  };
  const headEnd = endOfLine(0);
  const bodyStart = endOfLine(headEnd + 1) + 1;
  const header = source.slice(0, headEnd);
  const delimiter = source.slice(headEnd + 1, bodyStart - 1);

  const aligns = useMemo(() => {
    const columns = readAlign(delimiter);
    return splitRow(header).map((_, index) => columns[index]);
  }, [delimiter, header]);

  const [first = '', ...later] = [bodyStart, ...cuts].map((start, index) => {
    const text = source.slice(start, cuts[index]);
    return isStreaming && index === cuts.length ? closeOpenMarks(text) : text;
  });
  const row = { aligns, links, isSplittable };
  return (
    <div className={styles.tableScroll} onCopy={copyTable}>
      <div {...(isSplittable ? { role: 'table' } : undefined)}>
        <table ref={table} {...(isSplittable ? PRESENTATION : undefined)}>
          <thead {...(isSplittable ? ROW_GROUP : undefined)}>
            <Row line={header} {...row} element="th" />
          </thead>
          {first && <Rows text={first} {...row} />}
        </table>
        {later.map(
          (text, index) =>
            text && (
              <Continuation
                key={index}
                text={text}
                {...row}
                widths={widths}
                isLast={index === later.length - 1}
              />
            ),
        )}
      </div>
    </div>
  );
}
