import { Plus } from 'lucide-react';
import { EntryIcon, type EntryName } from '@/design/icons-product';
import { navigation, useCurrentRoutePath } from '@/routing/navigation';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { getGlobalRouter } from '@/routing/router';
import { useNavigationContext } from '../navigation/navigation-store';
import styles from './simple-sidebar.module.css';
import { useMainSidebarVisibility } from './visibility';

const ENTRIES: readonly [EntryName, string][] = [
  ['chat', ROUTES.CHAT],
  ['knowledgeBase', ROUTES.KNOWLEDGE_BASE],
  ['customer', ROUTES.CUSTOMER],
  ['agent', ROUTES.AGENT],
  ['outreach', ROUTES.OUTREACH],
  ['bgcheck', ROUTES.BGCHECK],
  ['email', ROUTES.EMAIL],
];

interface UnifiedSidebarProps {
  onNewChat?: () => void;
  onNewReport?: () => void;
  showSecondaryNav?: boolean;
}

/** The areas of the client and the conversations. */
export function UnifiedSidebar({ onNewChat }: UnifiedSidebarProps) {
  const { visible } = useMainSidebarVisibility();
  const path = useCurrentRoutePath();
  return (
    <nav className={styles['sidebar']} data-rail={visible ? undefined : ''} aria-label="主导航">
      {ENTRIES.map(([icon, route]) => {
        const isActive = path === route || path.startsWith(`${route}/`);
        return (
          <button
            key={icon}
            type="button"
            className={styles['entry']}
            aria-current={isActive ? 'page' : undefined}
            onClick={() => navigation.navigate(route)}
          >
            <EntryIcon name={icon} selected={isActive} size={20} />
            <span>{getGlobalRouter()?.getRouteConfig(route)?.title}</span>
          </button>
        );
      })}
      {visible && path.startsWith(ROUTES.CHAT) ? <Conversations onNewChat={onNewChat} /> : null}
    </nav>
  );
}

function Conversations({ onNewChat }: { onNewChat: (() => void) | undefined }) {
  const conversations = useNavigationContext((state) => state.conversations);
  const openId = useNavigationContext((state) => state.selectedConversationId);
  const select = useNavigationContext((state) => state.onConversationSelect);
  return (
    <>
      <button type="button" className={styles['new']} onClick={onNewChat}>
        <Plus size={16} /> 新对话
      </button>
      <div className={styles['chats']}>
        {conversations.map((chat) => (
          <button
            key={chat.id}
            type="button"
            className={styles['entry']}
            aria-current={chat.id === openId ? 'true' : undefined}
            onClick={() => select(chat)}
          >
            <span>{chat.name}</span>
          </button>
        ))}
      </div>
    </>
  );
}
