import type { KbTask } from '../api/records';
import { isKbTaskInProgress } from '../api/task-state';
import { KbStepper } from '../build/KbStepper';
import { progressSteps } from '../build/progress';
import { buildStatusMeta } from '../build/labels';
import { KbBadge, KbCard } from '../kit';
import styles from './records.module.css';
import { bannerMeta, latestTaskTitle, rebuildFailureNote } from './task-texts';
import { TaskIcon } from './TaskIcon';

/** The latest build with its progress. */
export function LatestTask({ task }: { task: KbTask }) {
  const { label, tone } = buildStatusMeta(task.status, task.noop);
  const note = rebuildFailureNote(task);
  return (
    <KbCard padded>
      <div className={styles.latest} aria-busy={isKbTaskInProgress(task.status)}>
        <TaskIcon task={task} size={22} />
        <div role="status">
          <h2>
            {latestTaskTitle(task)}
            <KbBadge label={label} tone={tone} dot />
          </h2>
          <p>{bannerMeta(task)}</p>
          {note ? <p>{note}</p> : null}
        </div>
      </div>
      <KbStepper label="更新阶段" steps={progressSteps(task)} />
    </KbCard>
  );
}
