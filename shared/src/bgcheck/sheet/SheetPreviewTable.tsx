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
/** Until it is known how many there is room for. */
const AT_FIRST = 20;
/** Three list heights on either side, so that fast scrolling meets no gap. */
const OVERSCAN = 21;

interface SheetPreviewTableProps {
  rows: readonly BackgroundCheckSheetRow[];
  /** The numbers of the chosen rows. */
  selected: ReadonlySet<number>;
  onToggle: (row: number) => unknown;
  /** True: all that can be submitted, false: none. */
  onToggleAll: (select: boolean) => unknown;
  onRemove: (row: number) => unknown;
  onUpdate: (row: number, change: RowChange) => unknown;
  disabled?: boolean;
}

/** The companies of a sheet, to be checked, corrected and chosen. Another sheet needs another `key`. */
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
  const press = useStableFunctions({ onToggle: props.onToggle, onRemove: props.onRemove, onEdit: setEdited });

  const submittable = useMemo(() => rows.filter(isSubmittable), [rows]);
  const chosenCount = useMemo(() => rows.filter((row) => selected.has(row.row_no)).length, [rows, selected]);
  const hasAll = submittable.length > 0 && submittable.every((row) => selected.has(row.row_no));
  const editedRow = edited === null ? undefined : rows.find((row) => row.row_no === edited);

  const near = virtual.getVirtualItems();
  const [first, last] = [near[0], near.at(-1)];
  const shown = rows.slice(first?.index ?? 0, last ? last.index + 1 : AT_FIRST);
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
            {shown.map((row) => (
              <SheetRow
                key={row.row_no}
                row={row}
                isSelected={selected.has(row.row_no)}
                isDisabled={disabled}
                {...press}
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
