import { memo, useLayoutEffect, useRef, useState } from 'react';
import { DataTable, type TableColumn } from '@/design/screen';
import { EMPTY } from '@/design/values/customs-record';
import { COLUMNS, TENDATA_COL_GAP } from './columns';
import styles from './customs.module.css';
import type { TendataRecord } from '@/conversation/results/customs-record';

const cells: readonly TableColumn<TendataRecord>[] = COLUMNS.map(({ isExpandable, ...column }) => ({
  ...column,
  cell: (record) =>
    isExpandable ? <TendataGoodsDescCell text={column.cell(record)} /> : <>{column.cell(record)}</>,
}));
const keyOf = ({ id }: TendataRecord) => id;

/** A page of customs records as a table. */
export const TendataTable = memo(function TendataTable({ records }: { records: readonly TendataRecord[] }) {
  return (
    <div className={styles.table}>
      <DataTable label="海关数据" columns={cells} rows={records} keyOf={keyOf} gap={TENDATA_COL_GAP} />
    </div>
  );
});

/** Shows two lines of the goods description; a press expands it. */
function TendataGoodsDescCell({ text }: { text: string }) {
  const line = useRef<HTMLSpanElement>(null);
  const [isLonger, setLonger] = useState(false);
  const [expandedText, setExpandedText] = useState<string | null>(null);
  const isOpen = expandedText === text;
  useLayoutEffect(() => {
    const box = line.current;
    if (box && !isOpen) setLonger(text !== EMPTY && box.scrollHeight > box.clientHeight + 1);
  }, [text, isOpen]);
  const content = (
    <span ref={line} className={styles.goods} data-open={isOpen || undefined}>
      {text}
    </span>
  );
  if (!isLonger) return content;
  return (
    <button type="button" className={styles.more} onClick={() => setExpandedText(isOpen ? null : text)}>
      {content}
      <span data-toggle>{isOpen ? '收起' : '展开'}</span>
    </button>
  );
}
