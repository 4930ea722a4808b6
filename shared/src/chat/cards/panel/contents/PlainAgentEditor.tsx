import { X } from 'lucide-react';
import { apiCall, readBody, type ApiResult } from '@/core/http';
import { useReading } from '@/core/reading';
import { IconButton } from '@/design/controls/button';
import { AgentAvatar } from '@/design/icons-product';
import { Loaded } from '@/design/screen';
import type { AgentEditorProps } from '../slots';
import styles from './agent.module.css';

interface Agent {
  name?: string;
  avatar_url?: string | null;
  description?: string;
  schedule_enabled?: boolean;
}

const readAgent = async (id: number, signal: AbortSignal): Promise<ApiResult<Agent>> =>
  readBody(await apiCall<{ data?: Agent }>(`/agents/${id}`, { signal }), ({ data }) => data);

/** What an agent is set to do. */
export function PlainAgentEditor({ agentId, onClose }: AgentEditorProps) {
  const reading = useReading(['agent', agentId], (signal) => readAgent(agentId, signal));
  return (
    <section className={styles.page} aria-label="智能体配置">
      <header>
        <h2>智能体配置</h2>
        <IconButton Icon={X} label="关闭智能体配置" onClick={onClose} />
      </header>
      <Loaded reading={reading} name="智能体">
        {(agent) => (
          <div className={styles.agent}>
            <AgentAvatar avatarUrl={agent.avatar_url ?? null} name={agent.name ?? ''} size={56} />
            <h3>{agent.name}</h3>
            <p>{agent.description}</p>
            <span data-on={agent.schedule_enabled || undefined}>
              {agent.schedule_enabled ? '每天自动运行' : '未开启自动运行'}
            </span>
          </div>
        )}
      </Loaded>
    </section>
  );
}
