import { memo, useMemo } from 'react';
import { alignment } from './blocks';
import { closeOpenMarks } from './close-open-marks';
import { copyTable } from './copy-selection';
import { drawInline } from './inline';
import { STILL_GROWS } from './look';
import styles from './markdown.module.css';
import { parseInline, type Links } from './parse';
import { readAlign, splitRow, type Align } from './table-row';
import { useColumnWidths } from './use-column-widths';

interface RowProps {
  line: string;
  aligns: readonly Align[];
  links: Links;
  element: 'th' | 'td';
  /** The pieces of a long table are tables of their own that read as one, so their roles are written out. */
  inPieces: boolean;
}

const ROW = { role: 'row' };
const ROW_GROUP = { role: 'rowgroup' };
const PRESENTATION = { role: 'presentation' };
/** A table of this length may soon be cut into pieces. Being ready for it costs one slow frame less in its middle. */
const SOON_IN_PIECES = 500;
/** Of a row of one line, until it was laid out once. */
const ROW_HEIGHT = 40;

const Row = memo(function Row({ line, aligns, links, element: Cell, inPieces }: RowProps) {
  const role = inPieces ? { role: Cell === 'th' ? 'columnheader' : 'cell' } : undefined;
  const cells = splitRow(line);
  // A bar in a name ("Acme | LED") makes one cell too many: the last one is not to be lost.
  const count = Math.max(aligns.length, cells.findLastIndex(Boolean) + 1);
  const drawn = [];
  for (let index = 0; index < count; index += 1)
    drawn.push(
      <Cell key={index} {...role} style={alignment(aligns[index])}>
        {drawInline(parseInline(cells[index] ?? '', links))}
      </Cell>,
    );
  return <tr {...(inPieces ? ROW : undefined)}>{drawn}</tr>;
});

interface RowsProps extends Omit<RowProps, 'line' | 'element'> {
  text: string;
}

const Rows = memo(function Rows({ text, ...row }: RowsProps) {
  return (
    <tbody {...(row.inPieces ? ROW_GROUP : undefined)}>
      {text.split('\n').map((line, index) => line && <Row key={index} line={line} {...row} element="td" />)}
    </tbody>
  );
});

interface ContinuationProps extends RowsProps {
  widths: readonly number[];
  isLast: boolean;
}

/** Later rows of a long table. Out of sight they skip layout, which the rows of one table cannot. */
const Continuation = memo(({ widths, isLast, ...rows }: ContinuationProps) => {
  const width = widths.reduce((sum, column) => sum + column, 0) || undefined;
  const height = rows.text.trimEnd().split('\n').length * ROW_HEIGHT;
  const size = isLast ? STILL_GROWS : { containIntrinsicSize: `auto ${height}px` };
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
  arriving: boolean;
}

export function TableBlock({ source, cuts, links, arriving }: TableProps) {
  const inPieces = source.length > SOON_IN_PIECES;
  const { table, widths } = useColumnWidths(inPieces);
  const endOfLine = (from: number) => {
    const end = source.indexOf('\n', from);
    return end < 0 ? source.length : end;
  };
  const headEnd = endOfLine(0);
  const bodyStart = endOfLine(headEnd + 1) + 1;
  const header = source.slice(0, headEnd);
  const delimiter = source.slice(headEnd + 1, bodyStart - 1);

  const aligns = useMemo(() => {
    const given = readAlign(delimiter);
    return splitRow(header).map((_, index) => given[index]);
  }, [delimiter, header]);

  const [first = '', ...later] = [bodyStart, ...cuts].map((start, index) => {
    const text = source.slice(start, cuts[index]);
    return arriving && index === cuts.length ? closeOpenMarks(text) : text;
  });
  const row = { aligns, links, inPieces };
  return (
    <div className={styles.tableScroll} onCopy={copyTable}>
      <div {...(inPieces ? { role: 'table' } : undefined)}>
        <table ref={table} {...(inPieces ? PRESENTATION : undefined)}>
          <thead {...(inPieces ? ROW_GROUP : undefined)}>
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
