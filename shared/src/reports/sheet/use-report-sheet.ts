import { useCallback, useMemo, useState } from 'react';
import type { ChatId } from '@/conversation/types';
import { isWritingInPanel } from '@/design/overlay';
import { useRoomForPanel } from '@/navigation/use-room-for-panel';
import { emitCrossPlatformEvent, useCrossPlatformEvent } from '@/platform/events';
import {
  chatCardTab,
  closeTab,
  companyTab,
  conversationTab,
  markBusy,
  messageReportTab,
  nameReportTab,
  NO_TABS,
  openTab,
  reportTab,
  scopeCompanyTab,
  type ReportSheetTab,
} from './sheet-tabs';

/**
 * The tabs of a page's side sheet, for as long as the page is shown; `sheet` is what `ReportSideSheet` takes. With
 * `hearsCards`, cards that are pressed in any chat open here too.
 */
export function useReportSheet({ hearsCards = false }: { hearsCards?: boolean } = {}) {
  const [state, setState] = useState(NO_TABS);
  useRoomForPanel(state.tabs.length > 0);
  const open = useCallback((tab: ReportSheetTab | null) => {
    if (!tab) return;
    emitCrossPlatformEvent('navigation:detailSidebarOpen', {});
    setState((now) => openTab(now, tab));
  }, []);

  // What an answer brings by itself must not pull another tab in front.
  useCrossPlatformEvent('chat:reportPreviewOpen', (event) => {
    if (!hearsCards || !event || event.byAnswer) return;
    const { reportKey = '', chatId, mid } = event;
    const label = event.reportName?.trim() || '报告';
    open(reportTab(reportKey, label) ?? messageReportTab(chatId, mid, label));
  });
  useCrossPlatformEvent('chat:companyBasicDetailOpen', (event) => {
    if (hearsCards && event) open(companyTab(event.companyId, event.title, event.chatId));
  });
  useCrossPlatformEvent('chat:chatCardSidebarOpen', (event) => {
    if (hearsCards && event && !event.byAnswer)
      open(chatCardTab(event.chatCardId, event.chatCardName, event.chatId));
  });

  const deeds = useMemo(
    () => ({
      openReport: (reportKey: string, label: string, chatId?: ChatId | null) =>
        open(reportTab(reportKey, label, chatId)),
      openCompany: (companyId: number, label: string, chatId?: ChatId | null) =>
        open(companyTab(companyId, label, chatId)),
      openConversation: (chatId: number, label: string) => open(conversationTab(chatId, label)),
      /** Nobody has pressed for it: it waits behind what the user is writing. */
      offerConversation: (chatId: number, label: string) => {
        const tab = conversationTab(chatId, label);
        if (tab && isWritingInPanel())
          setState((now) => ({ ...openTab(now, tab), activeKey: now.activeKey }));
        else open(tab);
      },
      closeReport: (reportKey: string) => setState((now) => closeTab(now, `bg-report:${reportKey.trim()}`)),
      markBusy: (isBusy: (chatId: number) => boolean) => setState((now) => markBusy(now, isBusy)),
    }),
    [open],
  );
  const handlers = useMemo(
    () => ({
      onActiveKeyChange: (activeKey: string) => setState((now) => ({ ...now, activeKey })),
      onCloseTab: (key: string) => setState((now) => closeTab(now, key)),
      onCloseAll: () => setState(NO_TABS),
      onReportTabTitleChange: (key: string, title: string) =>
        setState((now) => nameReportTab(now, key, title)),
      onCompanyChatScopeChange: (key: string, chatId: ChatId | null) =>
        setState((now) => scopeCompanyTab(now, key, chatId)),
      onOpenReport: deeds.openReport,
      onOpenCompanyTab: deeds.openCompany,
    }),
    [deeds],
  );
  return { ...deeds, sheet: { ...state, ...handlers } };
}
