import { useState } from 'react';
import { Spinner } from '@/design/controls/loading';
import { KbIcon } from '../../../kit';
import { processSummaryOf } from '../../rows/groups';
import type { ToolRow } from '../../rows/row';
import styles from './messages.module.css';

/**
 * Consecutive calls of tools. Expanded while one is running or if one has failed, unless the user has toggled the card since the
 * last change.
 */
export function ProcessCard({ rows }: { rows: readonly ToolRow[] }) {
  const { label, isLive, hasFailed } = processSummaryOf(rows);
  /** Differs after each change of the rows. */
  const version = JSON.stringify(rows.map((row) => [row.key, row.status, row.thinking, row.title]));
  const [toggled, setToggled] = useState({ version: '', isOpen: false });
  const isOpen = toggled.version === version ? toggled.isOpen : isLive || hasFailed;
  return (
    <section className={styles.tools} data-failed={hasFailed || undefined}>
      <button
        type="button"
        aria-expanded={isOpen}
        aria-label={isOpen ? '收起过程' : '展开过程'}
        onClick={() => setToggled({ version, isOpen: !isOpen })}
      >
        {isLive ? <Spinner size={14} /> : null}
        <span className="sw-one-line">{label}</span>
        <KbIcon name="chevron-down" size={16} />
      </button>
      {isOpen ? (
        <ol>
          {rows.map((row) => (
            <Tool key={row.key} row={row} />
          ))}
        </ol>
      ) : null}
    </section>
  );
}

const NOT_COMPLETED = '这一步没有完成';
const TOOL_STATUS_TEXT = { running: '进行中', done: '完成', failed: NOT_COMPLETED, stopped: NOT_COMPLETED };

const Tool = ({ row }: { row: ToolRow }) => (
  <li data-status={row.status}>
    <KbIcon name="sparkles" size={14} />
    <span className="sw-one-line">{row.title}</span>
    <span>
      {row.status === 'done' ? <KbIcon name="check" size={14} /> : null}
      {row.status === 'running' ? <Spinner size={12} /> : null}
      {TOOL_STATUS_TEXT[row.status]}
    </span>
    {row.reason ? <p>{row.reason}</p> : null}
  </li>
);
