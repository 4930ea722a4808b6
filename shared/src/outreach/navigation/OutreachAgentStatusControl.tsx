import { CirclePause, CirclePlay } from 'lucide-react';
import { Button } from '@/design/controls/button';
import type { OutreachAgentStatusControlProps } from './props';
import styles from './status.module.css';
import { useWorkSwitch } from '../parts/use-work-switch';

/** Shows whether an assistant is enabled, with a button to pause or resume it if `canEdit`. */
export function OutreachAgentStatusControl({
  agentId,
  enabled,
  canEdit = true,
  disabled = false,
  resumeBlockedMessage,
  onToggle,
}: OutreachAgentStatusControlProps) {
  const { openDialog, dialog, isBusy } = useWorkSwitch({
    enabled,
    toggle: async (nextEnabled) => agentId !== null && onToggle(agentId, nextEnabled),
    // Only a hint: the user can resume the assistant all the same.
    resumeHint: resumeBlockedMessage,
  });
  if (agentId === null) return null;
  return (
    <span className={styles.control}>
      <span className={styles.badge} data-state={enabled ? 'enabled' : 'paused'}>
        {enabled ? '已启用' : '已暂停'}
      </span>
      {canEdit ? (
        <Button
          size="small"
          tone="quiet"
          data-flush-right
          Icon={enabled ? CirclePause : CirclePlay}
          disabled={disabled || isBusy}
          onClick={openDialog}
        >
          {enabled ? '暂停工作' : '恢复工作'}
        </Button>
      ) : null}
      {dialog}
    </span>
  );
}
