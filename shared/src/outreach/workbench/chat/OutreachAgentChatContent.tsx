import { useCallback, useEffect, useEffectEvent, type ReactNode } from 'react';
import { parseCompanyBasicActions } from '@/conversation/results/actions';
import { EmbeddedChat, type EmbeddedChatProps } from '@/conversation/slots';
import { useAuthContext } from '@/core/auth';
import { belongsToAnother } from '@/core/ownership';
import { Button } from '@/design/controls/button';
import { navigationContext, useNavigationContext } from '@/navigation/navigation-context';
import { useOutreachContext } from '../../store';
import styles from './chat.module.css';
import { buildAcquireBatchKey } from './joined-batches';
import { openAssistantChat } from './open-assistant-chat';
import { OutreachAcquireJoinCard } from './OutreachAcquireJoinCard';
import type { OutreachAgentChatContentProps } from './props';

type MessageExtra = NonNullable<EmbeddedChatProps['renderMessageExtra']>;
const TEXTS = {
  assistant: {
    composerPlaceholder: '发消息问问小助手...',
    agentEmptyStateText: '提供你的公司名、公司简介、官网或者报价单等任意信息，我可以帮你完成配置。',
  },
  acquire: {
    composerPlaceholder: '输入目标客户画像或补充条件，AI 为你获客…',
    agentEmptyStateText: '已为你带入触达配置中的目标客户画像，发送消息即可开始自动获客。',
  },
};

/** A chat with an assistant next to its board. Companies found by a search can be added to the pool there. */
export function OutreachAgentChatContent({ agentId, mode }: OutreachAgentChatContentProps) {
  const navigationStore = navigationContext.useStoreApi();
  const agent = useOutreachContext(({ agents }) => agents.find(({ id }) => id === agentId));
  const me = useAuthContext(({ authData }) => authData?.userId);
  const readOnly = Boolean(me && agent && agent.user_id !== me);
  /** Whether the selected chat is the user's own with this assistant; another tab may have selected a different one. */
  const isSelected = useNavigationContext(({ selectedConversation: chat }) => {
    if (!chat || belongsToAnother(chat, me)) return false;
    // The chat of an assistant's schedule may lack the assistant's id.
    return (chat.agent_id ?? 0) === agentId || chat.id === agent?.schedule_chat_id;
  });
  const hasFailed = useNavigationContext(
    ({ chatListLoaded, chatListLoading, chatListFailed }) =>
      !chatListLoaded && !chatListLoading && chatListFailed,
  );
  const open = () => void openAssistantChat(navigationStore, agent);
  const openOnMount = useEffectEvent(() => {
    if (!isSelected) open();
  });
  // Runs each time the tab is shown.
  useEffect(() => openOnMount(), []);

  const renderJoinCard: MessageExtra = useCallback(
    ({ id, type, actions }, { isLatestAssistant }): ReactNode => {
      const companies = isLatestAssistant && type === 'SYSTEM' ? parseCompanyBasicActions(actions) : [];
      if (!companies.length) return null;
      const batchKey = buildAcquireBatchKey(
        id,
        companies.map((company) => company.id),
      );
      return (
        <OutreachAcquireJoinCard
          companies={companies}
          agentId={agentId}
          batchKey={batchKey}
          readOnly={readOnly}
        />
      );
    },
    [agentId, readOnly],
  );
  if (!isSelected)
    return (
      <div className={styles.opening} role="status">
        {hasFailed ? '对话列表加载失败' : '正在打开对话…'}
        <Button size="small" onClick={open}>
          重新打开
        </Button>
      </div>
    );
  return (
    <EmbeddedChat
      {...TEXTS[mode]}
      hideComposerQuickActions
      renderMessageExtra={mode === 'acquire' ? renderJoinCard : undefined}
    />
  );
}
