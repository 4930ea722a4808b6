import { CirclePause, Moon } from 'lucide-react';
import { formatOutreachAssistantWorkStateLabel } from '../model/work-state';
import type { OutreachAssistantStatusPillProps } from './props';
import styles from './status.module.css';

/** Shows "工作中", "休息中" or "已暂停"; a button if `onPress` is given. */
export function OutreachAssistantStatusPill(props: OutreachAssistantStatusPillProps) {
  const { state, labelOverride, onPress, disabled = false, accessibilityLabel } = props;
  const label = labelOverride ?? formatOutreachAssistantWorkStateLabel(state);
  const content = (
    <>
      {state === 'working' ? <i aria-hidden /> : null}
      {state === 'resting' ? <Moon size={12} aria-hidden /> : null}
      {state === 'paused' ? <CirclePause size={12} aria-hidden /> : null}
      {label}
    </>
  );
  if (!onPress)
    return (
      <span className={styles.pill} data-state={state}>
        {content}
      </span>
    );
  return (
    <button
      type="button"
      className={styles.pill}
      data-state={state}
      disabled={disabled}
      aria-label={accessibilityLabel ?? label}
      onClick={onPress}
    >
      {content}
    </button>
  );
}
