import { CompanyCardList } from './CompanyCardList';
import type { SharingScopedCompanyListProps } from './props';

/** The companies of a shared chat, read-only. */
export const SharingScopedCompanyList = ({ chatId, ...list }: SharingScopedCompanyListProps) => (
  <CompanyCardList {...list} inChatCard readOnly externalList selectedChatId={chatId} />
);
