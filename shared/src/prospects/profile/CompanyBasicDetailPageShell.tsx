import { Undo2 } from 'lucide-react';
import { useEffect, useMemo } from 'react';
import { useIsGuest } from '@/core/auth';
import { loadedData, useReading } from '@/core/reading';
import { EmptyNotice, LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { GeneralMobileHeader } from '@/design/controls/phone';
import { GuestNotice } from '@/design/screen';
import type { ChatId } from '@/conversation/types';
import { useHistoryState } from '@/routing/use-history-state';
import { navigation } from '@/routing/navigation';
import { getProspectCompanyDetail } from '../data/calls/companies';
import { useCustomerContext, useCustomerStore } from '../store/store';
import { useCompany } from '../store/use-company';
import { CompanyDetailScopedContent } from './CompanyDetailScopedContent';
import styles from './page.module.css';
import { useChatComposer } from './use-chat-composer';

interface ShellProps {
  /** Target of the back button if there is no history. */
  closeFallbackRoute: string;
}

interface OpenedCompany {
  companyId: number;
  chatId: ChatId | null;
}

/** Stores the open company in the history entry; after a reload, opens and loads it again. */
function useOpenedCompany() {
  const store = useCustomerStore();
  const companyId = useCustomerContext((state) => state.selectedCompanyId) ?? 0;
  const chatId = useCustomerContext((state) => state.companyDetailChatId);
  const refresh = useCustomerContext((state) => state.refreshSpecificCompany);
  const historyState = useHistoryState<OpenedCompany>('company');
  // The company before a reload.
  const restored = useMemo(() => historyState.read(), [historyState]);
  const reading = useReading(restored ? ['reopened company', restored.companyId] : null, async () => {
    const id = restored?.companyId ?? 0;
    const refreshed = await refresh(id);
    // The store does not report the error.
    return refreshed ? { data: refreshed, status: 200 } : getProspectCompanyDetail(id);
  });

  const company = useCompany(companyId, companyId ? loadedData(reading) : undefined);

  useEffect(() => {
    const opened = store.getState();
    if (restored) opened.openCompanyDetailFromChat(restored.companyId, restored.chatId);
    else if (opened.selectedCompanyId !== null)
      historyState.write({ companyId: opened.selectedCompanyId, chatId: opened.companyDetailChatId });
  }, [store, historyState, restored]);
  return { company, chatId, reading };
}

/** A profile as a phone page. The previous screen puts the company into the store. */
export function CompanyBasicDetailPageShell({ closeFallbackRoute }: ShellProps) {
  const setSelectedCompanyId = useCustomerContext((state) => state.setSelectedCompanyId);
  const { company, chatId, reading } = useOpenedCompany();
  const openComposer = useChatComposer();
  const isGuest = useIsGuest();

  function goBack() {
    setSelectedCompanyId(null);
    if (navigation.canGoBack()) navigation.goBack();
    else navigation.navigate(closeFallbackRoute);
  }
  const title = company?.display_name?.trim() || company?.domain?.trim() || '潜客详情';
  return (
    <div className={styles.page}>
      <GeneralMobileHeader
        title={title}
        titleStyle={{ fontWeight: 700 }}
        minHeight={45}
        zIndex={11}
        backIcon={<Undo2 size={20} aria-hidden />}
        onBackPress={goBack}
      />
      {company ? (
        <CompanyDetailScopedContent
          company={company}
          initialChatId={chatId}
          onOpenChatComposer={openComposer}
        />
      ) : isGuest ? (
        <GuestNotice text="登录后查看你的潜客" />
      ) : reading.isLoading ? (
        <LoadingComponent isModal={false} displayText="潜客加载中..." />
      ) : reading.failure && reading.failure.status !== 404 ? (
        <LoadFailure fills text="潜客信息加载失败" onRetry={reading.retry} />
      ) : (
        <EmptyNotice text="未找到潜客信息" />
      )}
    </div>
  );
}
