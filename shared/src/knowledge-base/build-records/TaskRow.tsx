import type { KbTask } from '../api/records';
import { buildStatusMeta } from '../build/labels';
import { KbBadge } from '../kit';
import type { PageOpeners } from '../view/navigate';
import styles from './records.module.css';
import { RevisionDetails } from './RevisionDetails';
import { historyMeta, rebuildFailureNote, taskOutcome, taskTitleText } from './task-texts';
import { TaskIcon } from './TaskIcon';

export function TaskRow({ task, ...openers }: PageOpeners & { task: KbTask }) {
  const { label, tone } = buildStatusMeta(task.status, task.noop);
  const lines = [taskOutcome(task), rebuildFailureNote(task)].filter(Boolean);
  return (
    <li className={styles.row}>
      <TaskIcon task={task} size={14} />
      <div>
        <h3>
          {taskTitleText(task)}
          <KbBadge label={label} tone={tone} />
        </h3>
        <small>{historyMeta(task)}</small>
        {lines.map((line) => (
          <p key={line}>{line}</p>
        ))}
        {task.revision ? <RevisionDetails revision={task.revision} {...openers} /> : null}
      </div>
    </li>
  );
}
