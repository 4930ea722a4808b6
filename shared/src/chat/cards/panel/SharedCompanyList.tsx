import { EmptyNotice, LoadFailure } from '@/design/controls/loading';
import type { SharingScopedCompanyListProps } from '@/prospects/list/props';
import { SharingScopedCompanyList } from '@/prospects/shared-parts';
import { useSharingContext } from '@/team/sharing/store';

/** The companies of a shared chat. Distinguishes a failed load from an empty list. */
export function SharedCompanyList(list: SharingScopedCompanyListProps) {
  const hasFailed = useSharingContext((state) => state.sharingCompaniesFailed);
  const refresh = useSharingContext((state) => state.refreshSharingCompanies);
  if (list.companies.length) return <SharingScopedCompanyList {...list} />;
  if (hasFailed) return <LoadFailure fills text="潜客列表加载失败" onRetry={refresh} />;
  return <EmptyNotice text="这个列表里还没有潜客" />;
}
