import { Undo2 } from 'lucide-react';
import { EmptyNotice } from '@/design/controls/loading';
import { GeneralMobileHeader } from '@/design/controls/phone';
import { navigation } from '@/routing/navigation';
import { useCustomerContext } from '../store/store';
import { useCompany } from '../store/use-company';
import { CompanyDetailScopedContent } from './CompanyDetailScopedContent';
import styles from './page.module.css';
import { useChatComposer } from './use-chat-composer';

interface ShellProps {
  /** Where "back" leads when nothing was open before. */
  closeFallbackRoute: string;
}

/** A profile as a page of its own, for phones. The screen that leads here has said which company it is about. */
export function CompanyBasicDetailPageShell({ closeFallbackRoute }: ShellProps) {
  const companyId = useCustomerContext((state) => state.selectedCompanyId) ?? 0;
  const setCompanyId = useCustomerContext((state) => state.setSelectedCompanyId);
  const openedFrom = useCustomerContext((state) => state.companyDetailChatId);
  const setOpenedFrom = useCustomerContext((state) => state.setCompanyDetailChatId);
  const company = useCompany(companyId, undefined);
  const openComposer = useChatComposer();

  function goBack() {
    setCompanyId(null);
    setOpenedFrom(null);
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
          initialChatId={openedFrom}
          onOpenChatComposer={openComposer}
        />
      ) : (
        <EmptyNotice text="未找到潜客信息" />
      )}
    </div>
  );
}
