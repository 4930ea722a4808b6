import { useVirtualizer } from '@tanstack/react-virtual';
import { useMemo, useRef, useState } from 'react';
import { Button } from '@/design/controls/button';
import { RowList } from '@/design/screen';
import { useStableFunctions } from '@/platform/stable';
import type { BackgroundCheckSheetRow } from '../types';
import { RowEditor } from './RowEditor';
import { isSubmittable, type RowChange } from './rows';
import { SheetRow } from './SheetRow';
import styles from './sheet.module.css';

const ROW_HEIGHT = 52;
/** The number of rows rendered before the list is measured. */
const INITIAL_ROWS = 20;
/** Three list heights on either side, so that fast scrolling shows no gaps. */
const OVERSCAN = 21;

interface SheetPreviewTableProps {
  rows: readonly BackgroundCheckSheetRow[];
  /** The numbers of the selected rows. */
  selected: ReadonlySet<number>;
  onToggle: (row: number) => unknown;
  /** Selects the submittable rows, at most as many as one task allows, or none. */
  onToggleAll: (select: boolean) => unknown;
  onRemove: (row: number) => unknown;
  onUpdate: (row: number, change: RowChange) => unknown;
  disabled?: boolean;
}

/** A table for reviewing, editing and selecting companies. Needs a new `key` for another upload. */
export function SheetPreviewTable(props: SheetPreviewTableProps) {
  const { rows, selected, onToggleAll, onUpdate, disabled = false } = props;
  const [edited, setEdited] = useState<number | null>(null);
  const scroller = useRef<HTMLDivElement>(null);
  const virtual = useVirtualizer({
    count: rows.length,
    getScrollElement: () => scroller.current,
    estimateSize: () => ROW_HEIGHT,
    overscan: OVERSCAN,
  });
  const actions = useStableFunctions({
    onToggle: props.onToggle,
    onRemove: props.onRemove,
    onEdit: setEdited,
  });

  const submittable = useMemo(() => rows.filter(isSubmittable), [rows]);
  const chosenCount = useMemo(() => rows.filter((row) => selected.has(row.row_no)).length, [rows, selected]);
  const hasAll = submittable.length > 0 && submittable.every((row) => selected.has(row.row_no));
  const editedRow = edited === null ? undefined : rows.find((row) => row.row_no === edited);

  const virtualRows = virtual.getVirtualItems();
  const [first, last] = [virtualRows[0], virtualRows.at(-1)];
  const visibleRows = rows.slice(first?.index ?? 0, last ? last.index + 1 : INITIAL_ROWS);
  return (
    <div className={styles.table}>
      <div className={styles.summary}>
        <span>
          可提交 {submittable.length} 家 · 已选 {chosenCount} 家
        </span>
        <Button
          tone="quiet"
          size="small"
          aria-label={hasAll ? '取消全选有效行' : '全选有效行'}
          disabled={disabled || !submittable.length}
          onClick={() => onToggleAll(!hasAll)}
        >
          {hasAll ? '取消全选' : '全选有效'}
        </Button>
        <Button
          tone="quiet"
          size="small"
          aria-label="清空已选行"
          disabled={disabled || !chosenCount}
          onClick={() => onToggleAll(false)}
        >
          清空
        </Button>
      </div>
      {editedRow ? (
        <RowEditor
          key={editedRow.row_no}
          row={editedRow}
          onChange={(change) => onUpdate(editedRow.row_no, change)}
          onClose={() => setEdited(null)}
        />
      ) : null}
      {rows.length ? (
        <div ref={scroller} className={styles.list}>
          <RowList label="表格里的公司">
            <li aria-hidden style={{ height: first?.start ?? 0 }} />
            {visibleRows.map((row) => (
              <SheetRow
                key={row.row_no}
                row={row}
                isSelected={selected.has(row.row_no)}
                isDisabled={disabled}
                {...actions}
              />
            ))}
            <li aria-hidden style={{ height: last ? virtual.getTotalSize() - last.end : 0 }} />
          </RowList>
        </div>
      ) : (
        <p className={styles.none}>没有可提交的行，请重新上传或检查表头</p>
      )}
    </div>
  );
}
