import type { KbTask } from '../api/records';
import { buildStatusMeta, taskStatusIcon } from '../build/labels';
import { KbIcon, kbToneVisual, useKbPalette } from '../kit';
import styles from './records.module.css';

/** Icon for the status of a build. */
export function TaskIcon({ task: { status, noop }, size }: { task: KbTask; size: number }) {
  const { fg, bg } = kbToneVisual(useKbPalette(), buildStatusMeta(status, noop).tone);
  return (
    <span className={styles.icon} style={{ color: fg, background: bg }}>
      <KbIcon name={taskStatusIcon(status, noop)} size={size} />
    </span>
  );
}
