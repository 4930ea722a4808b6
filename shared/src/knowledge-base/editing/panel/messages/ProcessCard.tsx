import { useState } from 'react';
import { Spinner } from '@/design/controls/loading';
import { KbIcon } from '../../../kit';
import { processSummaryOf } from '../../rows/groups';
import type { ToolRow } from '../../rows/row';
import styles from './messages.module.css';

/**
 * The steps of a turn. Expanded while a step is running or has failed, unless the user has toggled the card since the
 * last change.
 */
export function ProcessCard({ rows }: { rows: readonly ToolRow[] }) {
  const { failed, live, open, label } = processSummaryOf(rows);
  /** Differs after each change of the steps. */
  const state = JSON.stringify([
    open,
    ...rows.map((row) => [row.key, row.status, row.thinking, row.failed, row.title]),
  ]);
  const [override, setOverride] = useState({ state, isOpen: open });
  const isOpen = override.state === state ? override.isOpen : open;
  return (
    <section className={styles.process} data-failed={failed || undefined}>
      <button
        type="button"
        aria-expanded={isOpen}
        aria-label={isOpen ? '收起过程' : '展开过程'}
        onClick={() => setOverride({ state, isOpen: !isOpen })}
      >
        {live ? <Spinner size={14} /> : null}
        <span className="sw-one-line">{label}</span>
        <KbIcon name="chevron-down" size={16} />
      </button>
      {isOpen ? (
        <ol>
          {rows.map((row) => (
            <Step key={row.key} row={row} live={live} />
          ))}
        </ol>
      ) : null}
    </section>
  );
}

const TOOL_STATUS_TEXT = { running: '进行中', done: '完成', failed: '这一步没有完成' } as const;

const Step = ({ row, live }: { row: ToolRow; live: boolean }) => (
  <li data-status={row.status}>
    <KbIcon name="sparkles" size={14} />
    <span className="sw-one-line">{row.title || '正在处理…'}</span>
    <span>
      {row.status === 'done' ? <KbIcon name="check" size={14} /> : null}
      {row.status === 'running' && live ? <Spinner size={12} /> : null}
      {TOOL_STATUS_TEXT[row.status]}
    </span>
    {row.reason ? <p>{row.reason}</p> : null}
  </li>
);
