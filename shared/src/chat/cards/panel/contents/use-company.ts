import { useReading } from '@/core/reading';
import type { ProspectCompany } from '@/prospects/data/company';
import { useCustomerContext } from '@/prospects/store/store';

/** A company as the lists know it, or as the service has it; opening it brings the lists up to date. */
export function useCompany(companyId: number, shared: readonly ProspectCompany[] | null) {
  const listed = useCustomerContext((state) =>
    Object.values(state.cardLists)
      .flatMap(({ companies }) => companies)
      .find(({ id }) => id === companyId),
  );
  const refresh = useCustomerContext((state) => state.refreshSpecificCompany);
  const { data, failure, retry } = useReading(shared ? null : ['company', companyId], async () => {
    const company = await refresh(companyId);
    return company ? { data: company, status: 200 } : { error: '加载失败', status: 500 };
  });
  if (shared) {
    const company = shared.find(({ id }) => id === companyId) ?? null;
    return { company, hasFailed: !company, retry };
  }
  return { company: listed ?? data ?? null, hasFailed: failure !== null, retry };
}
