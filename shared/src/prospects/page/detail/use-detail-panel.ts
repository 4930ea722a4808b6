import { useEffect, useState } from 'react';
import type { ChatId } from '@/conversation/types';
import { usePanelFocus } from '@/design/overlay';
import { useIsPhone } from '@/design/theme';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import type { OpenDetailOptions } from '../../card/props';
import type { CompanyReportFile, ProspectCompany } from '../../data/company';
import { findCompany } from '../../store/company-lists';
import { useCustomerStore } from '../../store/store';
import { chatTab, companyTab, filterTabs, NO_TABS, openTab, reportTab, type DetailTab } from './detail-tabs';

/** Duration of the closing animation; the same in detail.module.css. */
const CLOSING_MS = 220;

/**
 * The open tabs of the detail panel, until the page is closed. Phones open a separate page instead.
 * @param fromChat the chat to which the page's companies belong, if any
 */
export function useDetailPanel(fromChat: ChatId | null = null) {
  const store = useCustomerStore();
  const isPhone = useIsPhone();
  const [state, setState] = useState(NO_TABS);
  const [isClosing, setIsClosing] = useState(false);
  const panelFocus = usePanelFocus();
  useEffect(() => {
    if (!isClosing) return;
    const timer = setTimeout(() => {
      setState(NO_TABS);
      setIsClosing(false);
    }, CLOSING_MS);
    return () => clearTimeout(timer);
  }, [isClosing]);

  function open(tab: DetailTab): void {
    panelFocus.noteOpening();
    setIsClosing(false);
    setState((current) => openTab(current, tab));
  }
  function openPage(companyId: number, chatId: ChatId | null): void {
    store.getState().openCompanyDetailFromChat(companyId, chatId);
    const { CUSTOMER_COMPANY_DETAIL, CUSTOMER_COMPANY_DETAIL_IN_CHAT } = NAVIGATION_ROUTES;
    navigation.navigate(fromChat === null ? CUSTOMER_COMPANY_DETAIL : CUSTOMER_COMPANY_DETAIL_IN_CHAT);
  }

  return {
    ...state,
    isClosing,
    panelFocus,
    openCompany(company: ProspectCompany, options?: OpenDetailOptions) {
      if (isPhone) openPage(company.id, fromChat);
      else open(companyTab(company, options));
    },
    openChat(companyId: number, chatId: ChatId) {
      if (isPhone) return openPage(companyId, chatId);
      open(chatTab(companyId, chatId, findCompany(store.getState(), companyId)));
    },
    openReport: (companyId: number, file: CompanyReportFile) => open(reportTab(companyId, file)),
    activate: (activeKey: string) => setState((current) => ({ ...current, activeKey })),
    closeTab: (closedKey: string) =>
      setState((current) => filterTabs(current, ({ key }) => key !== closedKey)),
    /** Closes all tabs of these companies. */
    closeCompanies: (ids: ReadonlySet<number>) =>
      setState((current) => filterTabs(current, ({ companyId }) => !ids.has(companyId))),
    close: () => setIsClosing(true),
  };
}
export type DetailPanelState = ReturnType<typeof useDetailPanel>;
