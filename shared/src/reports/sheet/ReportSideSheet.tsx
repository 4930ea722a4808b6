import { Building2, MessageSquare } from 'lucide-react';
import { useEffect, useState, type ReactNode } from 'react';
import type { ChatId } from '@/conversation/types';
import { PanelEdge } from '@/design/controls/resize-handle';
import { CustomerTagTabs } from '@/design/controls/tabs';
import { useBackHandler } from '@/design/overlay';
import { useScreenFlag } from '@/design/theme';
import { getLocalImageSource } from '@/platform/local-image';
import { getCompanyChatFileDisplayName } from '@/prospects/data/chat-links';
import { CompanyBasicDetail } from '@/prospects/shared-parts';
import { ReportPreviewSidebar } from '../panel/ReportPreviewSidebar';
import { ChatCardTab } from './ChatCardTab';
import { ChatConversationTab } from './ChatConversationTab';
import { kindOfTab, type ReportSheetTab, type SheetTabKind } from './sheet-tabs';
import { fitSheetWidth, REPORT_SHEET_WIDTH, sheetWidthLimits } from './sheet-width';
import styles from './sheet.module.css';

interface ReportSideSheetProps {
  tabs: readonly ReportSheetTab[];
  activeKey: string | null;
  onActiveKeyChange: (key: string) => void;
  onCloseTab: (key: string) => void;
  onCloseAll: () => void;
  onReportTabTitleChange: (key: string, title: string) => void;
  /** Called when the user selects the chat whose findings a company's tab shows; null for all chats. */
  onCompanyChatScopeChange: (key: string, chatId: ChatId | null) => void;
  onOpenReport: (reportKey: string, label: string, chatId: ChatId | null) => void;
  onOpenCompanyTab: (companyId: number, label: string, chatId: ChatId | null) => void;
  /** "card": beside the page's card, resizable; "flush": fixed width, at the edge of the page. */
  presentation: 'card' | 'flush';
}

const ICONS: Record<SheetTabKind, ReactNode> = {
  report: <img src={getLocalImageSource('customer/doc_type_3x.png').uri} width={16} height={16} alt="" />,
  company: undefined,
  chatCard: <Building2 size={16} strokeWidth={1.8} aria-hidden />,
  conversation: <MessageSquare size={16} strokeWidth={1.8} aria-hidden />,
};
const windowWidth = ({ width }: { width: number }): number => width;

/** Tabs of reports, companies and conversations beside a page. Their state is in `useReportSheet`. */
export function ReportSideSheet(props: ReportSideSheetProps) {
  const { tabs, activeKey, onActiveKeyChange, onCloseTab, onCloseAll, presentation } = props;
  const available = useScreenFlag(windowWidth);
  const [width, setWidth] = useState<number | null>(null);
  const isCard = presentation === 'card';
  useEffect(() => {
    if (isCard && available) setWidth((current) => fitSheetWidth(current, available));
  }, [isCard, available]);
  useBackHandler(tabs.length > 0, onCloseAll);
  if (!tabs.length) return null;

  const active = tabs.find(({ key }) => key === activeKey) ?? tabs[0];
  const shownWidth = fitSheetWidth(width, available);
  return (
    <aside
      className={styles.sheet}
      data-presentation={presentation}
      style={{ width: isCard ? shownWidth : REPORT_SHEET_WIDTH }}
      aria-label="报告与对话"
    >
      {isCard ? (
        <PanelEdge
          className={styles.edge}
          width={shownWidth}
          limits={() => sheetWidthLimits(window.innerWidth)}
          onSettled={setWidth}
        />
      ) : null}
      <CustomerTagTabs
        tabs={tabs.map((tab) => ({
          key: tab.key,
          label: tab.label,
          icon: ICONS[kindOfTab(tab)],
          // Only one conversation can be selected at a time, so inactive ones are unmounted.
          content:
            kindOfTab(tab) === 'conversation' && tab !== active ? null : <Content tab={tab} sheet={props} />,
        }))}
        activeKey={activeKey}
        onActiveKeyChange={onActiveKeyChange}
        onCloseTab={({ key }) => onCloseTab(key)}
        onClose={onCloseAll}
      />
    </aside>
  );
}

function Content({ tab, sheet }: { tab: ReportSheetTab; sheet: ReportSideSheetProps }) {
  const { key, label } = tab;
  const { onOpenReport, onOpenCompanyTab, onCompanyChatScopeChange } = sheet;
  switch (kindOfTab(tab)) {
    case 'company':
      return (
        <CompanyBasicDetail
          company={{ id: tab.companyId!, display_name: label }}
          selectedChatId={tab.chatId ?? null}
          onOpenAnalysisTab={(chatId) => onCompanyChatScopeChange(key, chatId)}
          onBackToAnalysisList={() => onCompanyChatScopeChange(key, null)}
          onOpenReportPreviewTab={(file) => {
            const reportKey = file.key?.trim();
            if (reportKey) onOpenReport(reportKey, getCompanyChatFileDisplayName(file), file.chat_id ?? null);
          }}
        />
      );
    case 'conversation':
      return <ChatConversationTab chatId={tab.conversationId!} label={label} busy={tab.busy ?? false} />;
    case 'chatCard':
      return (
        <ChatCardTab
          chatCardId={tab.chatCardId!}
          chatId={tab.chatCardChatId ?? null}
          onOpenCompany={onOpenCompanyTab}
          onOpenReport={onOpenReport}
        />
      );
    case 'report':
      return (
        <ReportPreviewSidebar
          explicitReportKey={tab.reportKey ?? ''}
          messageId={tab.reportMessageId}
          chatId={tab.reportChatId}
          sourceChatId={tab.reportChatId}
          hideResizeHandle
          onReportTitleChange={(title) => sheet.onReportTabTitleChange(key, title)}
          onClose={() => sheet.onCloseTab(key)}
        />
      );
  }
}
