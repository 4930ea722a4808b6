import { Bot, Building2, Ellipsis } from 'lucide-react';
import { emitCrossPlatformEvent } from '@/platform/events';
import { navigationContext, useNavigationContext } from '@/navigation/navigation-context';
import { useCustomerContext, useCustomerStore } from '@/prospects/store/store';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { CountBadge } from '../header/CountBadge';
import styles from './phone.module.css';

/** Header buttons of an open chat on phones. */
export function MobileChatSessionHeaderActions() {
  const navigationStore = navigationContext.useStoreApi();
  const customers = useCustomerStore();
  const chat = useNavigationContext((state) => state.selectedConversation);
  const cardId = Number(chat?.chat_card_id);
  // The chat's record counts all its lists together; used until this list has been loaded.
  const loadedCount = useCustomerContext(({ cardCounts }) => cardCounts[cardId]);
  const count = loadedCount ?? chat?.prospect_company_count ?? 0;
  if (!chat || !(chat.id > 0)) return null;

  const openProspects = () => {
    const names = [chat.chat_card_name, chat.chat_card_title, chat.name];
    const name = names.find((text) => text?.trim())?.trim() ?? '潜客列表';
    customers.getState().setSelectedChatCard({ chatCardId: cardId, chatId: chat.id, name });
    navigation.navigate(NAVIGATION_ROUTES.CUSTOMER_CHAT_CARD);
  };
  const openMenu = () => {
    const { refreshRelatedInfo, setMobileNavState } = navigationStore.getState();
    void refreshRelatedInfo();
    setMobileNavState({
      currentView: 'menu',
      showBottomNav: false,
      showConversationDetail: false,
      showFileDetail: false,
    });
  };
  return (
    <div className={styles.headerActions}>
      {Number(chat.agent_id) > 0 ? (
        <button
          type="button"
          aria-label="打开智能体配置"
          onClick={() => emitCrossPlatformEvent('chat:agentSettingsOpen', { chatId: chat.id })}
        >
          <Bot size={20} strokeWidth={1.75} aria-hidden />
        </button>
      ) : null}
      {cardId > 0 && count > 0 ? (
        <button type="button" aria-label="打开潜客列表" onClick={openProspects}>
          <Building2 size={20} strokeWidth={1.75} aria-hidden />
          <CountBadge count={count} />
        </button>
      ) : null}
      <button type="button" aria-label="对话信息" onClick={openMenu}>
        <Ellipsis size={20} aria-hidden />
      </button>
    </div>
  );
}
