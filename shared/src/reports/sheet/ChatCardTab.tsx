import type { ChatId } from '@/conversation/types';
import { getCompanyChatFileDisplayName } from '@/prospects/data/chat-links';
import type { ProspectCompany } from '@/prospects/data/company';
import { ChatCardScopedCompanyList } from '@/prospects/shared-parts';
import { useCustomerStore } from '@/prospects/store/store';

const companyLabel = ({ id, display_name, domain }: ProspectCompany): string =>
  display_name?.trim() || domain?.trim() || `Company ${id}`;

interface ChatCardTabProps {
  chatCardId: number;
  chatId: ChatId | null;
  onOpenCompany: (companyId: number, label: string, chatId: ChatId | null) => void;
  onOpenReport: (reportKey: string, label: string, chatId: ChatId | null) => void;
}

/** Lists the companies of a result card. */
export function ChatCardTab({ chatCardId, chatId, onOpenCompany, onOpenReport }: ChatCardTabProps) {
  const customers = useCustomerStore();
  return (
    <ChatCardScopedCompanyList
      chatCardId={chatCardId}
      selectedChatId={chatId}
      onOpenDetail={(company) => onOpenCompany(company.id, companyLabel(company), null)}
      onOpenAnalysisTab={(companyId, analysisChatId) => {
        const company = customers.getState().companies.find(({ id }) => id === companyId);
        onOpenCompany(companyId, company ? companyLabel(company) : `公司 ${companyId}`, analysisChatId);
      }}
      onOpenReportPreviewTab={(_, file) => {
        const key = file.key?.trim();
        if (key) onOpenReport(key, getCompanyChatFileDisplayName(file), file.chat_id ?? chatId);
      }}
    />
  );
}
