import { Building2, File, Pin } from 'lucide-react';
import { memo, useId, useState, type Ref } from 'react';
import { GeneralPressable } from '@/design/controls/pressable';
import { AgentAvatar } from '@/design/icons-product';
import { isDesktopHost } from '@/platform/platform';
import { getAvatarBackgroundColor } from '@/navigation/letter-avatar-color';
import { isNewChat } from '@/navigation/new-chat';
import { navigationContext, useNavigationContext } from '@/navigation/navigation-context';
import type { ChatConversation } from '@/navigation/types';
import { chatInitial, chatTitle, companyCountText, getAgentTypeLabel } from './chat-texts';
import { ChatMenu } from './ChatMenu';
import styles from './chats.module.css';

interface ChatRowProps {
  chat: ChatConversation;
  isOpen: boolean;
  /** The only row that the tab key stops at; arrow keys move to the others. */
  isTabStop: boolean;
  ref?: Ref<HTMLDivElement>;
}

/** One chat of the list. Only the desktop client shows the customer. */
export const ChatRow = memo(function ChatRow({ chat, isOpen, isTabStop, ref }: ChatRowProps) {
  const navigationStore = navigationContext.useStoreApi();
  const [menuOpen, setMenuOpen] = useState(false);
  const textsId = useId();
  const showsCustomer = isDesktopHost();
  // Administrators can only read other members' chats.
  const isOwn = useNavigationContext(
    ({ userInfo }) => !userInfo || !chat.user_id || chat.user_id === userInfo.user_id,
  );
  const hasMenu = isOwn && !isNewChat(chat.id);

  return (
    <GeneralPressable
      ref={ref}
      className={styles.row}
      hoverEnabled={!isOpen}
      focusRing="inset"
      focusable={isTabStop}
      webDomProps={{
        // Keeps the menu button out of the row's accessible name.
        'aria-labelledby': textsId,
        'aria-current': isOpen || undefined,
        'data-chat': chat.id,
        'data-full': showsCustomer || undefined,
        'data-menu': menuOpen || undefined,
        onContextMenu: (event) => {
          if (!hasMenu) return;
          event.preventDefault();
          setMenuOpen(true);
        },
      }}
      onPress={() => navigationStore.getState().onConversationSelect(chat)}
    >
      {showsCustomer || chat.agent_id ? <ChatAvatar chat={chat} /> : null}
      <span id={textsId} className={styles.texts}>
        <span className={styles.title}>
          <span title={chatTitle(chat)}>{chatTitle(chat)}</span>
          {chat.is_pinned ? <Pin size={12} aria-label="已置顶" /> : null}
        </span>
        <Details chat={chat} showsCustomer={showsCustomer} />
      </span>
      {hasMenu ? (
        <ChatMenu chat={chat} open={menuOpen} onOpenChange={setMenuOpen} isTabStop={isTabStop} />
      ) : null}
    </GeneralPressable>
  );
});

function ChatAvatar({ chat }: { chat: ChatConversation }) {
  if (chat.agent_id)
    return (
      <AgentAvatar
        avatarUrl={chat.agent_avatar_url ?? null}
        name={chat.agent_name ?? null}
        size={40}
        borderRadius={12}
        emojiFontSize={32}
      />
    );
  const letter = chatInitial(chat.name);
  return (
    <span className={styles.letter} style={{ backgroundColor: getAvatarBackgroundColor(letter) }} aria-hidden>
      {letter}
    </span>
  );
}

/** The agent's type, numbers of companies and reports, and the customer; renders nothing if all are empty. */
function Details({ chat, showsCustomer }: { chat: ChatConversation; showsCustomer: boolean }) {
  const companies = chat.prospect_company_count ?? 0;
  const reports = chat.report_count ?? 0;
  const chips = showsCustomer ? [chat.inquirer_company_name, chat.inquirer_country].filter(Boolean) : [];
  if (!chat.agent_id && companies <= 0 && reports <= 0 && chips.length === 0) return null;
  return (
    <span className={styles.details}>
      {chat.agent_id ? <span className={styles.tag}>{getAgentTypeLabel(chat.agent_type)}</span> : null}
      {companies > 0 ? (
        <span className={styles.count} title={`${companies} 家潜客`}>
          <Building2 size={12} aria-hidden /> {companyCountText(companies)}
          <span data-for-readers=""> 家潜客</span>
        </span>
      ) : null}
      {reports > 0 ? (
        <span className={styles.count} title={`${reports} 份报告`}>
          <File size={12} aria-hidden /> {reports}
          <span data-for-readers=""> 份报告</span>
        </span>
      ) : null}
      {chips.map((text) => (
        <span key={text} className={styles.chip}>
          {text}
        </span>
      ))}
    </span>
  );
}
