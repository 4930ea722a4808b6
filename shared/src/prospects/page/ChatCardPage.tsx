import { useEffect, useState } from 'react';
import { GeneralMobileHeader } from '@/design/controls/phone';
import { useHistoryState } from '@/routing/use-history-state';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { ChatCardScopedCompanyList } from '../list/ChatCardScopedCompanyList';
import { changeLifecycle } from '../list/selection/change-lifecycle';
import type { ChatComposerRequest } from '@/conversation/composer-request';
import { useChatComposer } from '../profile/use-chat-composer';
import { useCustomerContext, useCustomerStore, type SelectedChatCard } from '../store/store';
import { useDetailPanel } from './detail/use-detail-panel';
import styles from './page.module.css';
import { CustomerPageShell } from './CustomerPageShell';

function leave(): void {
  if (navigation.canGoBack()) navigation.goBack();
  else navigation.navigate(NAVIGATION_ROUTES.CHAT);
}

/** The companies of the selected chat card, as a page. */
export default function ChatCardPage() {
  const card = useCustomerContext((state) => state.selectedChatCard);
  const setCard = useCustomerContext((state) => state.setSelectedChatCard);
  const historyState = useHistoryState<SelectedChatCard>('chatCard');
  useEffect(() => {
    const savedCard = historyState.read();
    if (savedCard) setCard(savedCard);
  }, [setCard, historyState]);
  useEffect(() => {
    if (card) historyState.write(card);
    else if (!historyState.read()) leave();
  }, [card, historyState]);
  const goBack = () => {
    historyState.write(undefined);
    setCard(null);
  };
  return card ? <CardPage card={card} onBack={goBack} /> : null;
}

function CardPage({ card, onBack }: { card: SelectedChatCard; onBack: () => void }) {
  const { chatCardId, chatId } = card;
  const panel = useDetailPanel(chatId);
  const [isSelecting, setIsSelecting] = useState(false);
  const store = useCustomerStore();
  const trash = async (ids: readonly number[]) => {
    const trashed = await changeLifecycle(store, 'trash', ids);
    if (trashed) panel.closeCompanies(trashed);
    return !!trashed?.size;
  };
  const openComposer = useChatComposer();
  const askHere = (request: ChatComposerRequest) =>
    openComposer({ ...request, targetConversationId: chatId, forceNewChat: false });
  return (
    <CustomerPageShell label="潜客列表" panel={panel} fromChat={chatId} onOpenComposer={askHere}>
      <GeneralMobileHeader
        title={isSelecting ? '' : card.name.trim() || '潜客列表'}
        minHeight={56}
        showBackButton={!isSelecting}
        // The page navigates back when there is no card.
        onBackPress={onBack}
        rightActions={
          isSelecting ? (
            <button type="button" className={styles.action} onClick={() => setIsSelecting(false)}>
              退出批量操作
            </button>
          ) : null
        }
      />
      <div className={styles.list}>
        <ChatCardScopedCompanyList
          chatCardId={chatCardId}
          selectedChatId={chatId}
          selectionMode={isSelecting}
          onSelectionModeChange={setIsSelecting}
          onOpenDetail={panel.openCompany}
          onTrashCompanies={trash}
          onOpenAnalysisTab={panel.openChat}
          onOpenReportPreviewTab={panel.openReport}
        />
      </div>
    </CustomerPageShell>
  );
}
