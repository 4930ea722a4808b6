import { memo, useMemo } from 'react';
import { alignment } from './blocks';
import { closeOpenMarks } from './close-open-marks';
import { drawInline } from './inline';
import { useLook } from './look';
import styles from './markdown.module.css';
import { parseInline, type Links } from './parse';
import { readAlign, splitRow, type Align } from './table-row';

interface RowProps {
  line: string;
  aligns: readonly Align[];
  links: Links;
  element: 'th' | 'td';
}

const Row = memo(function Row({ line, aligns, links, element: Cell }: RowProps) {
  const cells = splitRow(line);
  return (
    <tr>
      {aligns.map((align, index) => (
        <Cell key={index} style={alignment(align)}>
          {drawInline(parseInline(cells[index] ?? '', links))}
        </Cell>
      ))}
    </tr>
  );
});

/** Rows that stand together: a finished piece is neither parsed nor compared row by row again. */
const Rows = memo(function Rows({
  text,
  aligns,
  links,
}: Omit<RowProps, 'line' | 'element'> & { text: string }) {
  return (
    <tbody>
      {text
        .split('\n')
        .map((line, index) => line && <Row key={index} {...{ line, aligns, links }} element="td" />)}
    </tbody>
  );
});

export function TableBlock({
  source,
  cuts,
  open,
  links,
}: {
  source: string;
  cuts: readonly number[];
  open: boolean;
  links: Links;
}) {
  const { arriving } = useLook();
  const headEnd = source.indexOf('\n') < 0 ? source.length : source.indexOf('\n');
  const header = source.slice(0, headEnd);
  const delimiterEnd =
    source.indexOf('\n', headEnd + 1) < 0 ? source.length : source.indexOf('\n', headEnd + 1);
  const delimiter = source.slice(headEnd + 1, delimiterEnd);

  const columns = splitRow(header).length;
  const aligns = useMemo(() => {
    const given = readAlign(delimiter);
    return Array.from({ length: Math.max(columns, 1) }, (_, index) => given[index]);
  }, [delimiter, columns]);

  const starts = [delimiterEnd + 1, ...cuts];
  return (
    <div className={styles.tableScroll}>
      <table>
        <thead>
          <Row line={header} aligns={aligns} links={links} element="th" />
        </thead>
        {starts.map((start, index) => {
          const next = starts[index + 1];
          const text = source.slice(start, next);
          const last = open && next === undefined;
          return (
            text && (
              <Rows
                key={index}
                text={last ? closeOpenMarks(text, arriving) : text}
                aligns={aligns}
                links={links}
              />
            )
          );
        })}
      </table>
    </div>
  );
}
