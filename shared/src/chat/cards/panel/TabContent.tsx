import { useStreamState } from '@/conversation/use-chat-messages';
import { useComposerRequest, type ChatComposerRequest } from '@/conversation/composer-request';
import { isBusyState } from '@/conversation/stream-state';
import { LoadFailure } from '@/design/controls/loading';
import { useFeed } from '../../window/model/message-feed';
import type { SidePanelProps } from './props';
import { TendataSidebarPanel } from '../customs/TendataSidebarPanel';
import { CompanyTab } from './CompanyTab';
import type { ChatCardSidebarTab } from './panel-tab';
import { ReportPreviewSidebar } from '@/reports/panel/ReportPreviewSidebar';
import { useLiveChatMessage } from '@/reports/panel/use-live-chat-message';
import { ProspectListTab } from './ProspectListTab';
import { companyReportTab, defaultReportLabel } from './tabs';
import type { ChatCardSidebar } from './use-chat-card-sidebar';

interface Props {
  tab: ChatCardSidebarTab;
  chatWindow: SidePanelProps;
  panel: ChatCardSidebar;
}

/** Renders a tab by its kind. */
export function TabContent({ tab, chatWindow, panel }: Props) {
  const { chatId } = chatWindow;
  const ask = useComposerRequest();
  const { open, sharedChatCompanies, hasRoom, dispatch } = panel;
  const onOpenComposer = (request: ChatComposerRequest) => {
    // The composer must be visible for the next message.
    if (!hasRoom()) dispatch({ type: 'close' });
    ask(request);
  };
  switch (tab.kind) {
    case 'prospects':
      return (
        <ProspectListTab
          chatId={chatId}
          sharedChatCompanies={sharedChatCompanies}
          cardId={tab.cardId}
          onOpen={open}
          onOpenComposer={onOpenComposer}
        />
      );
    case 'company':
    case 'analysis':
      return (
        <CompanyTab
          tab={tab}
          chatId={chatId}
          sharedChatCompanies={sharedChatCompanies}
          onOpenComposer={onOpenComposer}
          onOpenReport={(file) => open(companyReportTab(tab.companyId, file))}
        />
      );
    case 'customs':
      return <CustomsTab tab={tab} chatWindow={chatWindow} />;
    case 'report':
      return <ReportTab tab={tab} chatWindow={chatWindow} dispatch={dispatch} />;
  }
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

function CustomsTab({
  tab,
  chatWindow,
}: {
  tab: ChatCardSidebarTab & { kind: 'customs' };
  chatWindow: SidePanelProps;
}) {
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

interface ReportTabProps extends Pick<ChatCardSidebar, 'dispatch'> {
  tab: ChatCardSidebarTab & { kind: 'report' };
  chatWindow: SidePanelProps;
}
function ReportTab({ tab, chatWindow, dispatch }: ReportTabProps) {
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
