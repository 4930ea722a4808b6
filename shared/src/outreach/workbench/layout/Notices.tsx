import { CircleAlert } from 'lucide-react';
import { useState } from 'react';
import { Button } from '@/design/controls/button';
import type { OutreachWorkbenchAgent } from '../../model/workbench';
import type { BoardGroup } from '../board/groups';
import styles from './notices.module.css';

interface MailboxNoticeProps {
  agents: readonly OutreachWorkbenchAgent[];
  isOwn: (agentId: number) => boolean;
  onOpen: (agentId: number) => void;
}
/** Lists the given assistants, which cannot send without a mailbox, and links to their settings. */
export function MailboxNotice({ agents, isOwn, onOpen }: MailboxNoticeProps) {
  const [isOpen, setOpen] = useState(false);
  const [firstAgent, ...others] = agents;
  if (!firstAgent) return null;
  const problem = others.length
    ? `${agents.length} 个助手尚未绑定发信邮箱，发信前请先完成配置。`
    : `「${firstAgent.agent_name}」尚未绑定发信邮箱，${isOwn(firstAgent.agent_id) ? '发信前请先完成配置' : '需由该助手的负责人绑定'}。`;
  const link = ({ agent_id: id, agent_name: name }: OutreachWorkbenchAgent) => {
    const text = isOwn(id) ? '去配置邮箱' : '查看配置';
    return (
      <Button
        size="small"
        tone="quiet"
        data-flush-right
        aria-label={`${text}：${name}`}
        onClick={() => onOpen(id)}
      >
        {text}
      </Button>
    );
  };
  return (
    <section className={styles.mailbox} aria-label="发信邮箱">
      <div>
        <CircleAlert size={16} aria-hidden />
        <p>{problem}</p>
        {others.length ? (
          <Button
            size="small"
            tone="quiet"
            data-flush-right
            aria-expanded={isOpen}
            onClick={() => setOpen(!isOpen)}
          >
            {isOpen ? '收起' : '查看全部'}
          </Button>
        ) : (
          link(firstAgent)
        )}
      </div>
      {isOpen && others.length ? (
        <ul>
          {agents.map((agent) => (
            <li key={agent.agent_id}>
              <span className={styles.name} title={agent.agent_name}>
                {agent.agent_name}
              </span>
              {link(agent)}
            </li>
          ))}
        </ul>
      ) : null}
    </section>
  );
}

/** Links to the companies that await approval. */
export const PendingBar = ({ count, onShow }: { count: number; onShow: () => void }) => (
  <div className={styles.pending}>
    <b>待审批 {count} 家</b>
    <Button size="small" onClick={onShow}>
      去处理
    </Button>
  </div>
);

interface PendingByAgentProps {
  count: number;
  groups: readonly BoardGroup[];
  onSelect: (agentId: number) => void;
}
/** Links to each assistant with companies that await approval: the combined view shows only the first ones. */
export const PendingByAgent = ({ count, groups, onSelect }: PendingByAgentProps) => (
  <p className={styles.split}>
    待审批 {count} 家：每个助手先展示优先的几条
    {groups
      .filter(({ agent, members }) => agent.pending_approval > 0 && members.length)
      .map(({ agent }) => (
        <button key={agent.agent_id} type="button" onClick={() => onSelect(agent.agent_id)}>
          <span className="sw-one-line">{agent.agent_name}</span>（{agent.pending_approval}）→
        </button>
      ))}
  </p>
);
