import { Building2, Globe } from 'lucide-react';
import type { ReactNode } from 'react';
import { useStreamState } from '@/conversation/use-chat-messages';
import { useComposerRequest, type ChatComposerRequest } from '@/conversation/composer-request';
import { isBusyState } from '@/conversation/stream-state';
import { LoadFailure } from '@/design/controls/loading';
import { getLocalImageSource } from '@/platform/local-image';
import { useFeed } from '../../window/model/message-feed';
import type { SidePanelProps } from './props';
import { TendataSidebarPanel } from '../customs/TendataSidebarPanel';
import { CompanyTab } from './CompanyTab';
import { ReportPreviewSidebar } from '@/reports/panel/ReportPreviewSidebar';
import { useLiveChatMessage } from '@/reports/panel/use-live-chat-message';
import { ProspectListTab } from './ProspectListTab';
import { companyReportTab, defaultReportLabel, type ChatCardSidebarTab, type TabOf } from './tabs';
import type { ChatCardSidebar } from './use-chat-card-sidebar';

interface Props<Tab extends ChatCardSidebarTab = ChatCardSidebarTab> {
  tab: Tab;
  chatWindow: SidePanelProps;
  panel: ChatCardSidebar;
}
interface TabView<Tab extends ChatCardSidebarTab = ChatCardSidebarTab> {
  icon?: ReactNode;
  /** Of icon and label while the tab is active. */
  color?: string;
  Content(props: Props<Tab> & { onOpenComposer(request: ChatComposerRequest): void }): ReactNode;
}

const COMPANY: TabView<TabOf<'company' | 'analysis'>> = {
  color: '#fc83bc',
  Content: ({ tab, chatWindow, panel, onOpenComposer }) => (
    <CompanyTab
      tab={tab}
      chatId={chatWindow.chatId}
      sharedChatCompanies={panel.sharedChatCompanies}
      onOpenComposer={onOpenComposer}
      onOpenReport={(file) => panel.open(companyReportTab(tab.companyId, file))}
    />
  ),
};
/** What each kind of tab looks like. */
export const TAB_VIEWS: { [Kind in ChatCardSidebarTab['kind']]: TabView<TabOf<Kind>> } = {
  prospects: {
    icon: <Building2 size={16} strokeWidth={1.8} aria-hidden />,
    Content: ({ tab, chatWindow, panel, onOpenComposer }) => (
      <ProspectListTab
        chatId={chatWindow.chatId}
        sharedChatCompanies={panel.sharedChatCompanies}
        cardId={tab.cardId}
        onOpen={panel.open}
        onOpenComposer={onOpenComposer}
      />
    ),
  },
  company: COMPANY,
  analysis: COMPANY,
  customs: { icon: <Globe size={16} strokeWidth={1.8} aria-hidden />, Content: CustomsTab },
  report: {
    icon: <img src={getLocalImageSource('customer/doc_type_3x.png').uri} width={16} height={16} alt="" />,
    color: '#7fceff',
    Content: ReportTab,
  },
};

/** Renders a tab by its kind. */
export function TabContent(props: Props) {
  const { hasRoom, dispatch } = props.panel;
  const ask = useComposerRequest();
  const onOpenComposer = (request: ChatComposerRequest) => {
    // The composer must be visible for the next message.
    if (!hasRoom()) dispatch({ type: 'close' });
    ask(request);
  };
  const view: TabView = TAB_VIEWS[props.tab.kind];
  return <view.Content {...props} onOpenComposer={onOpenComposer} />;
}

function useMessage(chatWindow: SidePanelProps, messageId: number | string | undefined) {
  return useFeed(chatWindow.source.feed, (messages) =>
    messageId === undefined ? undefined : messages.find(({ id }) => String(id) === String(messageId)),
  );
}

/** True while the chat's messages are loading or an answer is being written. A shared chat does not change any more. */
function useIsRunning({ chatId, mode, source }: SidePanelProps): boolean {
  const isAnswering = useStreamState(chatId, isBusyState);
  return mode !== 'sharing' && (isAnswering || source.phase === 'loading');
}

function CustomsTab({ tab, chatWindow }: Props<TabOf<'customs'>>) {
  const isElsewhere = tab.chatId !== chatWindow.chatId;
  const { message, isLoading, failure, retry } = useLiveChatMessage(
    isElsewhere ? tab.chatId : null,
    tab.messageId,
    useMessage(chatWindow, tab.messageId),
  );
  const isRunning = useIsRunning(chatWindow) || isLoading;
  if (failure) return <LoadFailure fills text="海关数据加载失败" onRetry={retry} />;
  return (
    <TendataSidebarPanel
      messageId={tab.messageId}
      chatId={tab.chatId}
      message={message}
      isRunning={isRunning}
      initialAction={tab.action}
    />
  );
}

function ReportTab({ tab, chatWindow, panel: { dispatch } }: Props<TabOf<'report'>>) {
  const isShared = chatWindow.mode === 'sharing';
  /** The chat that wrote the report, if it is not the open one. */
  const otherChatId =
    isShared || tab.sourceChatId === String(chatWindow.chatId) ? undefined : tab.sourceChatId;
  const message = useMessage(chatWindow, tab.messageId);
  const { update, phase } = chatWindow.source;
  return (
    <ReportPreviewSidebar
      message={message}
      chatId={isShared ? null : (otherChatId ?? chatWindow.chatId)}
      messageId={otherChatId && tab.messageId}
      explicitReportKey={tab.reportKey}
      isAwaited={phase === 'loading'}
      mode={chatWindow.mode}
      hideResizeHandle
      sourceChatId={otherChatId}
      onClose={() => dispatch({ type: 'close tab', key: tab.key })}
      onReportTitleChange={(title) => {
        // Keeps a name that came from the result card or the company.
        if (tab.label === defaultReportLabel(tab.reportKey))
          dispatch({ type: 'rename', key: tab.key, label: title });
      }}
      onCacheReportMarkdown={(report_markdown) => {
        if (message)
          update?.((messages) =>
            messages.map((other) => (other.id === message.id ? { ...other, report_markdown } : other)),
          );
      }}
    />
  );
}
