import type { ChatComposerRequest } from '@/conversation/composer-request';
import { getCompanyChatLinkId } from '@/prospects/data/chat-links';
import type { ProspectCompany } from '@/prospects/data/company';
import { ChatCardScopedCompanyList } from '@/prospects/shared-parts';
import { useCustomerStore } from '@/prospects/store/store';
import { SharedCompanyList } from './SharedCompanyList';
import { useTabScroll } from './tab-scroll';
import { analysisTab, companyReportTab, companyTab, type ChatCardSidebarTab } from './tabs';

interface ProspectListTabProps {
  cardId: number;
  chatId: number;
  /** The companies of a shared chat, read-only; null in the user's own chats. */
  sharedChatCompanies: readonly ProspectCompany[] | null;
  onOpen(tab: ChatCardSidebarTab): void;
  onOpenComposer(request: ChatComposerRequest): void;
}

/** Lists the companies that an answer found. */
export function ProspectListTab({
  cardId,
  chatId,
  sharedChatCompanies,
  onOpen,
  onOpenComposer,
}: ProspectListTabProps) {
  const customers = useCustomerStore();
  const scroller = useTabScroll();
  const openCompany = (company: ProspectCompany, options?: { edit?: boolean }) =>
    onOpen(companyTab(company.id, company.display_name || company.domain || undefined, options));
  if (sharedChatCompanies)
    return <SharedCompanyList companies={sharedChatCompanies} chatId={chatId} onOpenDetail={openCompany} />;

  return (
    <ChatCardScopedCompanyList
      chatCardId={cardId}
      selectedChatId={chatId}
      scroller={scroller}
      onOpenDetail={openCompany}
      // Opens the company with that chat's analysis, not the chat.
      onOpenAnalysisTab={(companyId, analysisChatId) => {
        const { chatCardCompanies } = customers.getState();
        const chats = chatCardCompanies.find(({ id }) => id === companyId)?.chats;
        const link = chats?.find((one) => getCompanyChatLinkId(one) === String(analysisChatId));
        onOpen(analysisTab(companyId, String(analysisChatId), link?.chat?.name ?? undefined));
      }}
      onOpenReportPreviewTab={(companyId, file) => onOpen(companyReportTab(companyId, file))}
      onOpenChatComposer={onOpenComposer}
    />
  );
}
