import { useCallback, useEffect, useMemo, useState } from 'react';
import type { ChatId } from '@/conversation/types';
import { isTypingInPanel, usePanelFocus } from '@/design/overlay';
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
  reportTabKey,
  scopeCompanyTab,
  type ReportSheetTab,
} from './sheet-tabs';

/**
 * Manages the tabs of a page's side sheet; pass `sheet` to `ReportSideSheet`. With `opensPressedCards`, cards
 * pressed in any chat open here too.
 */
export function useReportSheet({ opensPressedCards = false }: { opensPressedCards?: boolean } = {}) {
  const [state, setState] = useState(NO_TABS);
  const isOpen = state.tabs.length > 0;
  useRoomForPanel(isOpen);
  const { noteOpening, restore } = usePanelFocus();
  useEffect(() => (isOpen ? restore : undefined), [isOpen, restore]);
  const open = useCallback(
    (tab: ReportSheetTab | null) => {
      if (!tab) return;
      // The focus stays in the list, from which several reports are often opened.
      noteOpening(false);
      emitCrossPlatformEvent('navigation:detailSidebarOpen', {});
      setState((current) => openTab(current, tab));
    },
    [noteOpening],
  );

  // Cards that an answer opens by itself must not change the active tab.
  useCrossPlatformEvent('chat:reportPreviewOpen', (event) => {
    if (!opensPressedCards || !event || event.byAnswer) return;
    const { reportKey = '', chatId, mid } = event;
    const label = event.reportName?.trim() || '报告';
    open(reportTab(reportKey, label) ?? messageReportTab(chatId, mid, label));
  });
  useCrossPlatformEvent('chat:companyBasicDetailOpen', (event) => {
    if (opensPressedCards && event) open(companyTab(event.companyId, event.title, event.chatId));
  });
  useCrossPlatformEvent('chat:chatCardSidebarOpen', (event) => {
    if (opensPressedCards && event && !event.byAnswer)
      open(chatCardTab(event.chatCardId, event.chatCardName, event.chatId));
  });

  const actions = useMemo(
    () => ({
      openReport: (reportKey: string, label: string, chatId?: ChatId | null) =>
        open(reportTab(reportKey, label, chatId)),
      openCompany: (companyId: number, label: string, chatId?: ChatId | null) =>
        open(companyTab(companyId, label, chatId)),
      openConversation: (chatId: number, label: string) => open(conversationTab(chatId, label)),
      /** For conversations that start without a click: does not change the active tab while the user is typing. */
      offerConversation: (chatId: number, label: string) => {
        const tab = conversationTab(chatId, label);
        if (tab && isTypingInPanel())
          setState((current) => ({ ...openTab(current, tab), activeKey: current.activeKey }));
        else open(tab);
      },
      closeReport: (reportKey: string) => setState((current) => closeTab(current, reportTabKey(reportKey))),
      markBusy: (isBusy: (chatId: number) => boolean) => setState((current) => markBusy(current, isBusy)),
    }),
    [open],
  );
  const handlers = useMemo(
    () => ({
      onActiveKeyChange: (activeKey: string) => setState((current) => ({ ...current, activeKey })),
      onCloseTab: (key: string) => setState((current) => closeTab(current, key)),
      onCloseAll: () => setState(NO_TABS),
      onReportTabTitleChange: (key: string, title: string) =>
        setState((current) => nameReportTab(current, key, title)),
      onCompanyChatScopeChange: (key: string, chatId: ChatId | null) =>
        setState((current) => scopeCompanyTab(current, key, chatId)),
      onOpenReport: actions.openReport,
      onOpenCompanyTab: actions.openCompany,
    }),
    [actions],
  );
  return { ...actions, sheet: { ...state, ...handlers } };
}
