import { useCallback, useEffect, useState } from 'react';
import type { ProspectCompany } from '@/prospects/data/company';
import { useCustomerContext } from '@/prospects/store/store';

interface Read {
  id: number;
  company: ProspectCompany | null;
}

/** A company as the lists know it, and then as the service has it now. */
export function useCompany(companyId: number, shared: readonly ProspectCompany[] | null) {
  const listed = useCustomerContext((state) =>
    Object.values(state.cardLists)
      .flatMap(({ companies }) => companies)
      .find(({ id }) => id === companyId),
  );
  const refresh = useCustomerContext((state) => state.refreshSpecificCompany);
  const [read, setRead] = useState<Read | null>(null);
  const isShared = shared !== null;
  const load = useCallback(() => {
    let isWanted = true;
    setRead(null);
    void refresh(companyId).then((company) => isWanted && setRead({ id: companyId, company }));
    return () => {
      isWanted = false;
    };
  }, [refresh, companyId]);
  useEffect(() => (isShared ? undefined : load()), [isShared, load]);

  const fresh = read?.id === companyId ? read : null;
  const company = shared
    ? (shared.find(({ id }) => id === companyId) ?? null)
    : (fresh?.company ?? listed ?? null);
  return {
    company,
    hasFailed: isShared ? !company : fresh !== null && !fresh.company,
    retry: () => void load(),
  };
}
