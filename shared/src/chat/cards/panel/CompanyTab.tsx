import type { ChatComposerRequest } from '@/conversation/composer-request';
import type { CompanyReportFile, ProspectCompany } from '@/prospects/data/company';
import { CompanyDetailScopedContent } from '@/prospects/shared-parts';
import { useCompany } from '@/prospects/store/use-company';
import { useTabScroll } from './tab-scroll';
import type { ChatCardSidebarTab } from './tabs';

interface CompanyTabProps {
  tab: ChatCardSidebarTab & { kind: 'company' | 'analysis' };
  chatId: number;
  /** The companies of a shared chat; null in the user's own chats. */
  sharedChatCompanies: readonly ProspectCompany[] | null;
  onOpenComposer(request: ChatComposerRequest): void;
  onOpenReport(file: CompanyReportFile): void;
}

/** Shows a company in the panel; until it is loaded, at most its name. */
export function CompanyTab({
  tab,
  chatId,
  sharedChatCompanies,
  onOpenComposer,
  onOpenReport,
}: CompanyTabProps) {
  const { companyId } = tab;
  const ownCompany = useCompany(companyId, undefined);
  const company = sharedChatCompanies ? sharedChatCompanies.find(({ id }) => id === companyId) : ownCompany;
  const scroller = useTabScroll();
  return (
    <CompanyDetailScopedContent
      // The tab of an analysis has the name of a chat.
      company={company ?? { id: companyId, ...(tab.kind === 'company' && { display_name: tab.label }) }}
      initialChatId={tab.kind === 'analysis' ? tab.chatId : chatId}
      editRequestId={tab.kind === 'company' ? tab.editRequestId : undefined}
      analysisRequestId={tab.analysisRequestId}
      readOnly={sharedChatCompanies !== null}
      scroller={scroller}
      onOpenChatComposer={onOpenComposer}
      onOpenReportPreviewTab={onOpenReport}
    />
  );
}
