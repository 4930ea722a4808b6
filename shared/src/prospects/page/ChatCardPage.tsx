import { useEffect, useState } from 'react';
import { GeneralMobileHeader } from '@/design/controls/phone';
import { readEntryNote, writeEntryNote } from '@/routing/entry-note';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { ChatCardScopedCompanyList } from '../list/ChatCardScopedCompanyList';
import type { ChatComposerRequest } from '../profile/props';
import { useChatComposer } from '../profile/use-chat-composer';
import { useCustomerContext, type SelectedChatCard } from '../store/store';
import { useDetailPanel } from './detail/use-detail-panel';
import styles from './page.module.css';
import { CustomerPageShell } from './CustomerPageShell';

function leave(): void {
  if (navigation.canGoBack()) navigation.goBack();
  else navigation.navigate(NAVIGATION_ROUTES.CHAT);
}

const NOTE = 'chatCard';

/** The companies of the chat card that was chosen, as a page of their own. */
export default function ChatCardPage() {
  const card = useCustomerContext((state) => state.selectedChatCard);
  const choose = useCustomerContext((state) => state.setSelectedChatCard);
  useEffect(() => {
    const before = readEntryNote(NOTE) as SelectedChatCard | undefined;
    if (before) choose(before);
  }, [choose]);
  useEffect(() => {
    if (card) writeEntryNote(NOTE, card);
    else if (!readEntryNote(NOTE)) leave();
  }, [card]);
  return card ? <CardPage card={card} /> : null;
}

function CardPage({ card }: { card: SelectedChatCard }) {
  const { chatCardId, chatId } = card;
  const choose = useCustomerContext((state) => state.setSelectedChatCard);
  const panel = useDetailPanel(chatId);
  const [isSelecting, setIsSelecting] = useState(false);
  const openComposer = useChatComposer();
  const askHere = (request: ChatComposerRequest) =>
    openComposer({ ...request, targetConversationId: chatId, forceNewChat: false });
  return (
    <CustomerPageShell label="潜客列表" panel={panel} fromChat={chatId} onOpenComposer={askHere}>
      <GeneralMobileHeader
        title={isSelecting ? '' : card.name.trim() || '潜客列表'}
        minHeight={45}
        showBackButton={!isSelecting}
        // Without a card the page leaves by itself.
        onBackPress={() => {
          writeEntryNote(NOTE, undefined);
          choose(null);
        }}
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
          onOpenChatFactsTab={panel.openChat}
          onOpenReportPreviewTab={panel.openReport}
        />
      </div>
    </CustomerPageShell>
  );
}
