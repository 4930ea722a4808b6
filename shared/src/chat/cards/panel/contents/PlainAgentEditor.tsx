import { X } from 'lucide-react';
import { useCallback, useEffect, useState } from 'react';
import { apiCall, readBody } from '@/core/http';
import { IconButton } from '@/design/controls/button';
import { LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { AgentAvatar } from '@/design/icons-product';
import type { AgentEditorProps } from '../slots';
import styles from './agent.module.css';

interface Agent {
  name?: string;
  avatar_url?: string | null;
  description?: string;
  schedule_enabled?: boolean;
}

/** What an agent is set to do. */
export function PlainAgentEditor({ agentId, onClose }: AgentEditorProps) {
  const [agent, setAgent] = useState<Agent | 'loading' | 'failed'>('loading');
  const load = useCallback(() => {
    const request = new AbortController();
    setAgent('loading');
    void apiCall<{ data?: Agent }>(`/agents/${agentId}`, { signal: request.signal }).then((answer) => {
      const { data, error } = readBody(answer, (body) => body.data);
      if (!request.signal.aborted) setAgent(error === undefined ? data : 'failed');
    });
    return () => request.abort();
  }, [agentId]);
  useEffect(load, [load]);
  return (
    <section className={styles.page} aria-label="智能体配置">
      <header>
        <h2>智能体配置</h2>
        <IconButton Icon={X} label="关闭智能体配置" onClick={onClose} />
      </header>
      {agent === 'loading' ? <LoadingComponent isModal={false} displayText="加载中..." /> : null}
      {agent === 'failed' ? <LoadFailure fills text="智能体加载失败" onRetry={load} /> : null}
      {typeof agent === 'object' ? (
        <div className={styles.agent}>
          <AgentAvatar avatarUrl={agent.avatar_url ?? null} name={agent.name ?? ''} size={56} />
          <h3>{agent.name}</h3>
          <p>{agent.description}</p>
          <span data-on={agent.schedule_enabled || undefined}>
            {agent.schedule_enabled ? '每天自动运行' : '未开启自动运行'}
          </span>
        </div>
      ) : null}
    </section>
  );
}
