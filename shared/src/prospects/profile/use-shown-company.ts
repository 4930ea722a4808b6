import { useCallback, useEffect, useState } from 'react';
import { useOnReturn } from '@/platform/use-on-return';
import { useSharingContext } from '@/team/sharing/store';
import type { ProspectCompany } from '../data/company';
import { useCustomerContext } from '../store/store';
import { useCompany } from '../store/use-company';

/** Who hands over no more than id and name knows nothing of the company's people. */
const isStub = (company: ProspectCompany): boolean =>
  company.key_contact === undefined && company.company_empty === undefined;

/** The company as it is known now; opening it brings that up to date. A shared one comes from the shared chat. */
export function useShownCompany(given: ProspectCompany, readOnly: boolean) {
  const { id } = given;
  const own = useCompany(id, given);
  const shared = useSharingContext(({ sharingCompanies }) =>
    readOnly ? sharingCompanies.find((company) => company.id === id) : undefined,
  );
  const group = useSharingContext((state) => (readOnly ? state.group : null));
  const company = readOnly ? (shared ?? given) : own;

  const refreshOwn = useCustomerContext((state) => state.refreshSpecificCompany);
  const refreshShared = useSharingContext((state) => state.refreshSharingSpecificCompany);
  const [answeredId, setAnsweredId] = useState<number>();
  const refresh = useCallback(async () => {
    if (!(id > 0 && Number.isFinite(id))) return setAnsweredId(id);
    setAnsweredId(undefined);
    if (readOnly) await refreshShared(id);
    // A number that was just paid for is only found this way.
    else if (!(await refreshOwn(id))) await refreshOwn(id);
    setAnsweredId(id);
  }, [id, readOnly, refreshOwn, refreshShared]);
  useEffect(() => void refresh(), [refresh, group]);
  // Beside a chat nothing else reads it again: people found elsewhere meanwhile would be offered, and paid for, once more.
  useOnReturn(refresh);

  const rest: 'known' | 'loading' | 'failed' = !isStub(company)
    ? 'known'
    : answeredId === id
      ? 'failed'
      : 'loading';
  return { company, refresh, rest };
}
