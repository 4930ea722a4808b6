import { useEffect, useEffectEvent } from 'react';
import { ChatContext } from '@/conversation/chat-context';
import { EmbeddedChat } from '@/conversation/slots';
import { toUserMessage } from '@/core/errors';
import { loadedData, useReading } from '@/core/reading';
import { LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { openOutreachRevisionChat } from '../../calls/members';
import type { RevisionPreset } from '../../workbench/shell/side-tab';
import styles from './prospect.module.css';

const COMPOSER_PLACEHOLDER = '描述你想怎么调整这家公司的触达计划...';
const EMPTY_STATE_TEXT = '告诉我你想怎么调整这家公司的触达计划，例如「第一天改成先加微信，第二天再发邮件」。';
const NOT_IN_POOL_TEXT =
  '该公司还没有加入触达池，暂时没有可调整的触达计划。请先在池卡片上「批准」加入后再来调整。';

/** Keys of presets that have filled the composer. Kept here, since the tab receives the same preset when it opens again. */
const appliedPresets = new Set<number>();

interface RevisionTabProps {
  agentId: number;
  companyBasicId: number;
  companyName: string;
  preset: RevisionPreset | undefined;
  onChatOpened: (chatId: number) => void;
}

/** A chat with the assistant that revises one company's plan. */
export function OutreachProspectRevisionTab(props: RevisionTabProps) {
  const { agentId, companyBasicId, companyName, preset, onChatOpened } = props;
  const { enqueueComposerIntent } = ChatContext.useStoreApi().getState();
  const reading = useReading(
    ['revision chat', agentId, companyBasicId],
    () => openOutreachRevisionChat(agentId, companyBasicId, companyName),
    // The user may have deleted the chat since.
    { discardOnClose: true },
  );
  const { failure, retry } = reading;
  const chat = loadedData(reading);
  const chatId = chat?.chat_id;
  const reportChat = useEffectEvent(onChatOpened);
  useEffect(() => {
    if (chatId) reportChat(chatId);
  }, [chatId]);
  const applyPreset = useEffectEvent((id: number) => {
    if (!preset?.message || appliedPresets.has(preset.key)) return;
    appliedPresets.add(preset.key);
    enqueueComposerIntent({
      presetChatInput: preset.message,
      autoSend: false,
      reuseCurrentConversation: true,
      targetConversationId: id,
    });
  });
  useEffect(() => {
    if (chatId) applyPreset(chatId);
  }, [chatId, preset?.key]);

  if (failure)
    return (
      <LoadFailure
        fills
        text={toUserMessage(failure, { fallback: '打开调整会话失败，请稍后再试' }).message}
        onRetry={retry}
      />
    );
  if (!chat) return <LoadingComponent isModal={false} displayText="正在打开对话…" />;
  return (
    <EmbeddedChat
      chat={{
        id: chat.chat_id,
        name: chat.name ?? '',
        agent_id: agentId,
        user_id: chat.user_id ?? '',
      }}
      composerPlaceholder={COMPOSER_PLACEHOLDER}
      agentEmptyStateText={EMPTY_STATE_TEXT}
      hideComposerQuickActions
    />
  );
}

export const NoPlanNotice = () => (
  <div className={styles.nothing}>
    <h3>暂无可调整的触达计划</h3>
    <p>{NOT_IN_POOL_TEXT}</p>
  </div>
);
