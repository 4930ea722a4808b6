import { showGlobalToast } from '@/design/theme';
import { useCrossPlatformEvent, type CrossPlatformEvents } from '@/platform/events';
import type { ProspectCompany } from '@/prospects/data/company';
import type { ChatMessage, TendataMessageAction } from '@/conversation/types';
import type { ChatCardSidebarBlockedAction } from '@/conversation/blocked-actions';
import type { ChatCardSidebarTab } from './panel-tab';
import { getReportPreviewTabLabel } from '@/reports/report-title';
import { getMessageReportStorageKey } from '@/reports/report-key';
import { normalizeChatId } from '@/routing/chat-link';
import type { OpenCause } from './use-open-tab';
import { companyTab, customsTab, prospectListTab, reportTab } from './tabs';

/** Any field may be missing; an event without the id of its result is ignored. */
type ReceivedEvent<Name extends keyof CrossPlatformEvents> = Partial<CrossPlatformEvents[Name]>;

/** What the handlers need from the panel. */
interface PanelActions {
  /** The chat whose results may open here. */
  chatId: number;
  /** This chat has no panel: what the user presses is passed to `onBlocked`. */
  disableChatCardSidebar: boolean;
  onBlocked(action: ChatCardSidebarBlockedAction): void;
  readMessages(): readonly ChatMessage[];
  findCompany(id: number): ProspectCompany | undefined;
  /** Shared chats can only show the companies they came with. */
  onlyLoadedCompanies: boolean;
  open(tab: ChatCardSidebarTab, cause?: OpenCause): void;
  /** Called with a prospect list that was opened, or that an answer has created or changed. */
  onCard(card: { id: number; name: string }): void;
}

const causeOf = (event: { byAnswer?: boolean } | undefined): OpenCause =>
  event?.byAnswer ? 'answer' : 'press';

/** Opens tabs for the events of answers and their cards, if they belong to the open chat. */
export function usePanelEvents(panel: PanelActions): void {
  const shouldHandleScopedChatEvent = (event: { chatId?: number } | undefined): boolean =>
    String(event?.chatId ?? panel.chatId) === String(panel.chatId);
  const openOrForward = (cause: OpenCause, blocked: ChatCardSidebarBlockedAction, open: () => void) => {
    if (!panel.disableChatCardSidebar) open();
    // Results that an answer opens by itself are not passed on.
    else if (cause === 'press') panel.onBlocked(blocked);
  };

  useCrossPlatformEvent('chat:chatCardSidebarOpen', (event?: ReceivedEvent<'chat:chatCardSidebarOpen'>) => {
    const id = Number(event?.chatCardId);
    const name = event?.chatCardName;
    if (!shouldHandleScopedChatEvent(event) || !(id > 0 && Number.isFinite(id))) return;
    openOrForward(
      causeOf(event),
      { type: 'chatCard', chatCardId: id, ...(name && { chatCardName: name }) },
      () => {
        panel.onCard({ id, name: name?.trim() ?? '' });
        panel.open(prospectListTab(id, name), causeOf(event));
      },
    );
  });
  useCrossPlatformEvent('chat:chatCardMetadataSync', (event?: ReceivedEvent<'chat:chatCardMetadataSync'>) => {
    const id = Number(event?.chatCardId);
    if (shouldHandleScopedChatEvent(event) && id > 0 && Number.isFinite(id))
      panel.onCard({ id, name: event?.chatCardName?.trim() ?? '' });
  });
  useCrossPlatformEvent(
    'chat:companyBasicDetailOpen',
    (event?: ReceivedEvent<'chat:companyBasicDetailOpen'>) => {
      const id = event?.companyId ?? NaN;
      const title = event?.title;
      if (!shouldHandleScopedChatEvent(event) || !Number.isFinite(id)) return;
      openOrForward('press', { type: 'company', companyId: id, ...(title && { title }) }, () => {
        const company = panel.findCompany(id);
        if (company?.is_deleted) showGlobalToast('该潜客已删除，可在回收站中查看', 'warning');
        else if (!company && panel.onlyLoadedCompanies)
          showGlobalToast('未找到该公司，请稍后重试', 'warning');
        else {
          const name = title || company?.display_name || company?.domain || undefined;
          panel.open(companyTab(id, name, { analysis: event?.analysis === true }));
        }
      });
    },
  );
  useCrossPlatformEvent('chat:tendataSidebarOpen', (event?: ReceivedEvent<'chat:tendataSidebarOpen'>) => {
    const { messageId, title } = event ?? {};
    if (!shouldHandleScopedChatEvent(event) || !messageId) return;
    const action = event?.action as TendataMessageAction | undefined;
    // Events of an answer contain its records, and are repeated when more arrive. Only the first opens the tab, which then receives
    // them itself. Events of a press contain none.
    const cause = action ? 'records' : 'press';
    openOrForward(cause, { type: 'tendata', messageId, ...(title && { title }) }, () =>
      panel.open(customsTab(messageId, panel.chatId, title, action), cause),
    );
  });
  useCrossPlatformEvent('chat:reportPreviewOpen', (event?: ReceivedEvent<'chat:reportPreviewOpen'>) => {
    const { mid, reportName: name } = event ?? {};
    const requestedKey = event?.reportKey?.trim() ?? '';
    if (!shouldHandleScopedChatEvent(event) || (!mid && !requestedKey)) return;
    openOrForward(
      causeOf(event),
      { type: 'report', ...(requestedKey && { reportKey: requestedKey }), ...(name && { reportName: name }) },
      () => {
        if (!mid) return panel.open(reportTab({ reportKey: requestedKey, name }), causeOf(event));
        const message = panel.readMessages().find(({ id }) => String(id) === mid);
        return panel.open(
          reportTab({
            reportKey: getMessageReportStorageKey(message, requestedKey),
            messageId: mid,
            sourceChatId: normalizeChatId(panel.chatId),
            name: name || message?.report_name || getReportPreviewTabLabel(message),
          }),
          causeOf(event),
        );
      },
    );
  });
}
