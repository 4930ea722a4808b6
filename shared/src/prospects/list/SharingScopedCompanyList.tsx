import { CompanyCardList } from './CompanyCardList';
import type { SharingScopedCompanyListProps } from './props';

/** Exactly these companies, to read: those of a shared chat. */
export const SharingScopedCompanyList = ({ chatId, ...list }: SharingScopedCompanyListProps) => (
  <CompanyCardList {...list} inChatCard readOnly externalList selectedChatId={chatId} />
);
