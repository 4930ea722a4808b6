import { useEffect, useEffectEvent } from 'react';
import { showGlobalToast } from '@/design/theme';
import { subscribeCrossPlatformEvent } from '@/platform/events';
import type { ProspectCompany } from '@/prospects/data/company';
import type { ChatMessage, TendataMessageAction } from '@/conversation/types';
import type { ChatCardSidebarBlockedAction } from '@/conversation/blocked-actions';
import { RESULT_EVENTS, type ResultEvents } from '@/conversation/events';
import { getReportPreviewTabLabel } from '@/reports/report-title';
import { getMessageReportStorageKey } from '@/reports/report-key';
import { normalizeChatId } from '@/routing/chat-link';
import type { OpenCause } from './use-open-tab';
import { companyTab, customsTab, prospectListTab, reportTab, type ChatCardSidebarTab } from './tabs';

/** Any field may be missing; an event without the id of its result is ignored. */
type Handlers = { [Name in keyof ResultEvents]: (event: Partial<ResultEvents[Name]>) => void };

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

const causeOf = ({ byAnswer }: { byAnswer?: boolean }): OpenCause => (byAnswer ? 'answer' : 'press');

/** Opens tabs for the events of answers and their cards, if they belong to the open chat. */
export function usePanelEvents({ open, onBlocked, ...panel }: PanelActions): void {
  const openOrForward = (
    cause: OpenCause,
    blocked: ChatCardSidebarBlockedAction,
    findTab: () => ChatCardSidebarTab | null,
  ) => {
    if (!panel.disableChatCardSidebar) {
      const tab = findTab();
      if (tab) open(tab, cause);
    }
    // Results that an answer opens by itself are not passed on.
    else if (cause === 'press') onBlocked(blocked);
  };
  const handlers: Handlers = {
    'chat:chatCardSidebarOpen'(event) {
      const id = Number(event.chatCardId);
      const name = event.chatCardName;
      if (!(id > 0 && Number.isFinite(id))) return;
      openOrForward(
        causeOf(event),
        { type: 'chatCard', chatCardId: id, ...(name && { chatCardName: name }) },
        () => {
          panel.onCard({ id, name: name?.trim() ?? '' });
          return prospectListTab(id, name);
        },
      );
    },
    'chat:chatCardMetadataSync'(event) {
      const id = Number(event.chatCardId);
      if (id > 0 && Number.isFinite(id)) panel.onCard({ id, name: event.chatCardName?.trim() ?? '' });
    },
    'chat:companyBasicDetailOpen'({ companyId: id = NaN, title, analysis = false }) {
      if (!Number.isFinite(id)) return;
      openOrForward('press', { type: 'company', companyId: id, ...(title && { title }) }, () => {
        const company = panel.findCompany(id);
        if (company?.is_deleted) showGlobalToast('该潜客已删除，可在回收站中查看', 'warning');
        else if (!company && panel.onlyLoadedCompanies)
          showGlobalToast('未找到该公司，请稍后重试', 'warning');
        else
          return companyTab(id, title || company?.display_name || company?.domain || undefined, { analysis });
        return null;
      });
    },
    'chat:tendataSidebarOpen'(event) {
      const { messageId, title } = event;
      if (!messageId) return;
      const action = event.action as TendataMessageAction | undefined;
      // Events of an answer contain its records, and are repeated when more arrive. Only the first opens the tab, which then receives
      // them itself. Events of a press contain none.
      const cause = action ? 'records' : 'press';
      openOrForward(cause, { type: 'tendata', messageId, ...(title && { title }) }, () =>
        customsTab(messageId, panel.chatId, title, action),
      );
    },
    'chat:reportPreviewOpen'(event) {
      const { mid, reportName: name } = event;
      const requestedKey = event.reportKey?.trim() ?? '';
      if (!mid && !requestedKey) return;
      openOrForward(
        causeOf(event),
        {
          type: 'report',
          ...(requestedKey && { reportKey: requestedKey }),
          ...(name && { reportName: name }),
        },
        () => {
          if (!mid) return reportTab({ reportKey: requestedKey, name });
          const message = panel.readMessages().find(({ id }) => String(id) === mid);
          return reportTab({
            reportKey: getMessageReportStorageKey(message, requestedKey),
            messageId: mid,
            sourceChatId: normalizeChatId(panel.chatId),
            name: name || message?.report_name || getReportPreviewTabLabel(message),
          });
        },
      );
    },
  };
  const onEvent = useEffectEvent((name: keyof ResultEvents, event: { chatId?: number }) => {
    const isHere = String(event.chatId ?? panel.chatId) === String(panel.chatId);
    if (isHere) handlers[name](event);
  });
  useEffect(() => {
    const subscriptions = RESULT_EVENTS.map((name) =>
      subscribeCrossPlatformEvent(name, (event) => onEvent(name, event ?? {})),
    );
    return () => subscriptions.forEach((subscription) => subscription.remove());
  }, []);
}
