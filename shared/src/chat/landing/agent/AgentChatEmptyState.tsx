import { ArrowRight, Bot } from 'lucide-react';
import { getAgent } from '@/agents/calls/agents';
import {
  AGENT_CHAT_HINT,
  AGENT_CHAT_SUGGESTED_REPLIES,
  buildAgentConfigCardLabel,
  buildAgentWelcomeGreeting,
} from '@/agents/model/greeting';
import { useAgentContext } from '@/agents/store';
import { optionalData, useReading } from '@/core/reading';
import { RightTopCircle } from '@/design/icons';
import { AgentAvatar } from '@/design/icons-product';
import { emitCrossPlatformEvent } from '@/platform/events';
import styles from './agent-landing.module.css';

interface AgentChatEmptyStateProps {
  agentId: number;
  /** Shown until the agent has loaded. */
  agentName: string;
  agentAvatarUrl: string | null;
  /** Right padding that keeps the text clear of floating elements. */
  insetRight?: number | undefined;
  onOpenAgentConfig(): void;
}

/** Start page of an agent's chat: the agent introduces itself. */
export function AgentChatEmptyState(props: AgentChatEmptyStateProps) {
  const { agentId, agentName, agentAvatarUrl, insetRight, onOpenAgentConfig } = props;
  const listedAgent = useAgentContext(({ agents }) => agents.find(({ id }) => id === agentId));
  const loadedAgent = optionalData(
    useReading(listedAgent ? null : ['agent', agentId], () => getAgent(agentId)),
  );
  const agent = listedAgent ?? loadedAgent ?? { name: agentName, avatar_url: agentAvatarUrl };
  return (
    <div className={styles.landing} style={{ paddingRight: insetRight }}>
      <AgentAvatar
        avatarUrl={agent.avatar_url}
        name={agent.name}
        size={120}
        borderRadius={24}
        emojiFontSize={72}
      />
      <p>{buildAgentWelcomeGreeting(agent.name)}</p>
      <button type="button" className={styles.settings} onClick={onOpenAgentConfig}>
        <span>
          <Bot size={20} aria-hidden />
          <b>{buildAgentConfigCardLabel(agent.name)}</b>
        </span>
        <RightTopCircle color="currentColor" />
      </button>
      <p>{AGENT_CHAT_HINT}</p>
      <div className={styles.replies}>
        {AGENT_CHAT_SUGGESTED_REPLIES.map(({ text, prompt }) => (
          <button
            key={text}
            type="button"
            onClick={() => emitCrossPlatformEvent('setPrebuildPrompt', { prompt })}
          >
            {text}
            <ArrowRight size={16} aria-hidden />
          </button>
        ))}
      </div>
    </div>
  );
}

/** Start page with a text given by the surrounding screen. */
export const AgentTextOnlyEmptyState = ({ text }: { text: string }) => <p className={styles.only}>{text}</p>;
