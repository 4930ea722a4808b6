import { useEffect } from 'react';
import { useCustomerContext } from '../store/store';
import { CompanyCardList } from './CompanyCardList';
import type { ChatCardScopedCompanyListProps } from './props';

/** The companies that one answer found, read when its card is shown. */
export function ChatCardScopedCompanyList({ chatCardId, ...list }: ChatCardScopedCompanyListProps) {
  const companies = useCustomerContext((state) => state.chatCardCompanies);
  const refresh = useCustomerContext((state) => state.refreshCompanies);
  useEffect(() => void refresh({ chat_card_id: chatCardId, lifecycle: 'all' }), [refresh, chatCardId]);
  return <CompanyCardList {...list} inChatCard companies={companies} />;
}
