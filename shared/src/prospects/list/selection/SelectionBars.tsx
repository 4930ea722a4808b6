import { useEffect, useMemo, useRef } from 'react';
import { Button } from '@/design/controls/button';
import { Checkbox } from '@/design/controls/checkbox';
import { Spinner } from '@/design/controls/loading';
import { formatCount } from '@/platform/format-count';
import { useCustomerContext } from '../../store/store';
import type { BatchAction } from './selection-rules';
import styles from './selection.module.css';

const LABELS: Record<BatchAction, string> = {
  export: '导出',
  tag: '标记',
  joinGroup: '加入公海',
  leaveGroup: '退出公海',
  joinPool: '加入触达池',
  quote: '追问',
  trash: '移入回收站',
  restore: '恢复',
};

const useSelectedCount = () => useCustomerContext((state) => state.selectedCompanyIds.length);

interface SelectAllProps {
  label: string;
  /** Number of selected companies hidden by a search, filter or group; actions include them. */
  hiddenCount: number;
  /** Returns the ids for "select all". Only called if something is selected, because there may be thousands. */
  candidates: () => readonly number[];
  onSelectAll: () => void;
}

function SelectAll({ label, candidates, onSelectAll }: Omit<SelectAllProps, 'hiddenCount'>) {
  const selected = useCustomerContext((state) => state.selectedCompanyIds);
  const checked = useMemo(() => {
    if (!selected.length) return false;
    const selectedIds = new Set(selected);
    const all = candidates();
    const count = all.filter((id) => selectedIds.has(id)).length;
    return count > 0 && (count === all.length || 'mixed');
  }, [selected, candidates]);
  return <Checkbox label={label} checked={checked} onChange={onSelectAll} />;
}

interface SummaryProps extends SelectAllProps {
  isLocked: boolean;
  onClear: () => void;
  onLeave: () => void;
}

/** The selection bar above the list. */
export function SelectionSummary({ isLocked, hiddenCount, onClear, onLeave, ...all }: SummaryProps) {
  const count = useSelectedCount();
  const bar = useRef<HTMLDivElement>(null);
  // The button that started the selection was removed; otherwise the search box would take the focus.
  useEffect(() => {
    if (!isLocked && document.activeElement === document.body) bar.current?.querySelector('input')?.focus();
  }, [isLocked]);
  return (
    <div ref={bar} className={styles.summary}>
      <SelectAll {...all} />
      <i />
      <span aria-live="polite">
        当前已选择 <strong>{formatCount(count)}</strong> 家
        {hiddenCount ? `（${formatCount(hiddenCount)} 家不在当前列表中）` : null}
      </span>
      {count ? (
        <Button tone="quiet" size="small" onClick={onClear}>
          清空
        </Button>
      ) : null}
      {isLocked ? null : (
        <>
          <i />
          <Button tone="quiet" size="small" onClick={onLeave}>
            退出批量
          </Button>
        </>
      )}
    </div>
  );
}

interface ActionsProps {
  actions: readonly BatchAction[];
  /** The running action; the others are disabled meanwhile. */
  running: BatchAction | null;
  onRun: (action: BatchAction) => void;
}

/** The floating toolbar with batch actions; visible while companies are selected. */
export function BatchBar({ actions, running, onRun, onClear }: ActionsProps & { onClear: () => void }) {
  const count = useSelectedCount();
  if (!count) return null;
  return (
    <div className={styles.bar} role="toolbar" aria-label="批量操作">
      <span>
        已选 <strong>{formatCount(count)}</strong> 家
      </span>
      <Button tone="quiet" size="small" onClick={onClear}>
        取消选择
      </Button>
      {actions.length ? <i /> : null}
      {actions.map((action) => (
        <Button
          key={action}
          size="small"
          tone={action === 'joinGroup' || action === 'restore' ? 'primary' : 'plain'}
          className={action === 'trash' ? styles.trash : undefined}
          disabled={running !== null}
          onClick={() => onRun(action)}
        >
          {running === action ? <Spinner size={14} /> : null}
          {LABELS[action]}
        </Button>
      ))}
    </div>
  );
}

const IN_PHONE_ORDER: readonly BatchAction[] = [
  'restore',
  'trash',
  'tag',
  'joinGroup',
  'leaveGroup',
  'joinPool',
  'quote',
  'export',
];

/** On phones, selection and batch actions in one line that scrolls sideways. */
export function PhoneSelectionBar({
  actions,
  running,
  hiddenCount,
  onRun,
  ...all
}: ActionsProps & SelectAllProps) {
  const count = useSelectedCount();
  return (
    <div className={styles.phoneBar}>
      <SelectAll {...all} />
      <i />
      <span aria-live="polite">
        {`已选择 ${formatCount(count)}`}
        {hiddenCount ? `（${formatCount(hiddenCount)} 家不在列表中）` : null}
      </span>
      {IN_PHONE_ORDER.filter((action) => actions.includes(action)).map((action) => (
        <Button key={action} size="small" disabled={!count || running !== null} onClick={() => onRun(action)}>
          {action === 'tag' ? '标记为' : LABELS[action]}
        </Button>
      ))}
    </div>
  );
}
