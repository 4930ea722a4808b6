import { CirclePause, Moon } from 'lucide-react';
import { useCurrentMinute } from '@/platform/time';
import { resolveOutreachAssistantWorkState, WORK_STATE_LABELS } from '../model/work-state';
import type { OutreachAssistantStatusPillProps } from './props';
import styles from './status.module.css';

/** Shows "工作中", "休息中" or "已暂停"; a button if `onPress` is given. */
export function OutreachAssistantStatusPill({
  agent,
  state: stateOverride,
  labelOverride,
  onPress,
  disabled = false,
  accessibilityLabel,
}: OutreachAssistantStatusPillProps) {
  const now = useCurrentMinute();
  const state =
    stateOverride ?? (agent ? resolveOutreachAssistantWorkState(agent, new Date(now)) : 'working');
  const label = labelOverride ?? WORK_STATE_LABELS[state];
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
