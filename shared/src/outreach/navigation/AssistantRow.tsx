import { PanelEntry } from '@/agents/navigation/panel/PanelEntry';
import { AgentAvatar } from '@/design/icons-product';
import { resolveOutreachAvatarId } from '../model/assistant-avatar';
import type { OutreachAssistant } from '../model/assistant';
import { resolveOutreachWorkStatus } from '../model/work-state';
import styles from './nav.module.css';
import { OutreachAgentCardMenu } from './OutreachAgentCardMenu';

interface AssistantRowProps {
  agent: OutreachAssistant;
  now: number;
  isCurrent: boolean;
  onOpen: () => void;
  onEdit: (id: number) => void;
}

/** One assistant in the list, with marks for pending approvals and its working hours, also while it is paused. */
export function AssistantRow({ agent, now, isCurrent, onOpen, onEdit }: AssistantRowProps) {
  const hasPendingApproval = agent.has_pending_approval === true;
  const isWorkingTime = resolveOutreachWorkStatus(agent.prompt_slots, new Date(now)) === 'working';
  const name = agent.name.trim() || '未命名助手';
  return (
    <PanelEntry
      className={hasPendingApproval ? styles.waiting : undefined}
      name={name}
      picture={
        <span className={styles.avatar}>
          <AgentAvatar avatarUrl={resolveOutreachAvatarId(agent)} size={36} borderRadius={10} />
          {hasPendingApproval || isWorkingTime ? (
            <i className={styles.dot} />
          ) : (
            <b className={styles.asleep}>💤</b>
          )}
        </span>
      }
      marks={
        <>
          {hasPendingApproval ? <span className={styles.pendingBadge}>待审批</span> : null}
          <span data-for-readers="">{isWorkingTime ? '工作时间' : '休息时间'}</span>
        </>
      }
      isCurrent={isCurrent}
      onOpen={onOpen}
    >
      {(menu) => <OutreachAgentCardMenu agent={agent} onEdit={onEdit} {...menu} />}
    </PanelEntry>
  );
}
