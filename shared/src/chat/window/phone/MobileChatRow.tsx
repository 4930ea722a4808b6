import { BriefcaseBusiness, Building2, File, IdCard, MessageCircle, Pin } from 'lucide-react';
import { memo } from 'react';
import { AgentAvatar } from '@/design/icons-product';
import { getLocalImageSource } from '@/platform/local-image';
import { getAvatarBackgroundColor } from '@/navigation/letter-avatar-color';
import { navigationContext } from '@/navigation/navigation-context';
import { isNewChat } from '@/navigation/new-chat';
import type { ChatConversation } from '@/navigation/types';
import { chatInitial, companyCountText, getAgentTypeLabel } from '@/shell/sidebar/chats/chat-texts';
import styles from './phone.module.css';

interface MobileChatRowProps {
  chat: ChatConversation;
  isOpen: boolean;
  isOnlyChat: boolean;
}

/** One chat of the list; an unsaved chat is only shown if it is the only one. */
export const MobileChatRow = memo(function MobileChatRow({ chat, isOpen, isOnlyChat }: MobileChatRowProps) {
  const navigationStore = navigationContext.useStoreApi();
  const isNew = isNewChat(chat.id);
  if (isNew && !isOnlyChat) return null;
  const open = () => {
    const { creatingNewChat, handleNewChat, handleMobileConversationSelect } = navigationStore.getState();
    // While its first message is being sent, the row returns to it.
    if (isNew && !creatingNewChat) handleNewChat();
    else handleMobileConversationSelect(chat);
  };
  return (
    <div className={styles.chat} data-open={(isOpen && !isNew) || undefined}>
      <button type="button" className={styles.open} onClick={open}>
        <ChatAvatar chat={chat} isNew={isNew} />
        <span className={styles.texts}>
          <strong>
            <span>{isNew ? '澜策' : titleOf(chat)}</span>
            {chat.is_pinned ? <Pin size={14} aria-label="已置顶" /> : null}
          </strong>
          {isNew ? (
            <small>嗨，我是你的获客助手澜策！我可以帮你发起客户背调或者协助你回复客户。</small>
          ) : (
            <ChatDetails chat={chat} />
          )}
        </span>
      </button>
    </div>
  );
});

const titleOf = (chat: ChatConversation): string =>
  chat.agent_id ? chat.name || chat.agent_name || '智能体' : chat.name || chat.inquirer_name || '澜策';

function ChatAvatar({ chat, isNew }: { chat: ChatConversation; isNew: boolean }) {
  if (isNew)
    return <img src={getLocalImageSource('vostrel/vostrel_220_2x.png').uri} width={48} height={48} alt="" />;
  if (chat.agent_id)
    return (
      <AgentAvatar
        avatarUrl={chat.agent_avatar_url ?? null}
        name={chat.agent_name ?? null}
        size={48}
        borderRadius={12}
        emojiFontSize={32}
      />
    );
  const letter = chatInitial(chat.name);
  return (
    <span className={styles.letter} style={{ backgroundColor: getAvatarBackgroundColor(letter) }} aria-hidden>
      {letter || <MessageCircle size={20} />}
    </span>
  );
}

function ChatDetails({ chat }: { chat: ChatConversation }) {
  const companies = chat.prospect_company_count ?? 0;
  return (
    <small className={styles.facts}>
      {chat.agent_id ? <i>{getAgentTypeLabel(chat.agent_type)}</i> : null}
      {companies > 0 ? (
        <span>
          <Building2 size={12} aria-hidden /> {companyCountText(companies)}
        </span>
      ) : null}
      {chat.report_count ? (
        <span>
          <File size={12} aria-hidden /> {chat.report_count}
        </span>
      ) : null}
      {chat.inquirer_company_name ? (
        <span>
          <BriefcaseBusiness size={12} aria-hidden /> {chat.inquirer_company_name}
        </span>
      ) : null}
      {chat.inquirer_country ? (
        <span>
          <IdCard size={12} aria-hidden /> {chat.inquirer_country}
        </span>
      ) : null}
    </small>
  );
}
