import { useCallback, useEffect, useState } from 'react';
import { useOnReturn } from '@/platform/use-on-return';
import { useSharingContext } from '@/team/sharing/store';
import type { ProspectCompany } from '../data/company';
import { useCustomerContext } from '../store/store';
import { useCompany } from '../store/use-company';

/** A record with only id and name has no information about contacts. */
const isStub = (company: ProspectCompany): boolean =>
  company.key_contact === undefined && company.company_empty === undefined;

/** Returns the current record of a company and refreshes it. Shared companies are read from the shared chat. */
export function useCurrentCompany(initialCompany: ProspectCompany, readOnly: boolean) {
  const { id } = initialCompany;
  const storedCompany = useCompany(id, initialCompany);
  const shared = useSharingContext(({ sharingCompanies }) =>
    readOnly ? sharingCompanies.find((company) => company.id === id) : undefined,
  );
  const group = useSharingContext((state) => (readOnly ? state.group : null));
  const company = readOnly ? (shared ?? initialCompany) : storedCompany;

  const refreshOwn = useCustomerContext((state) => state.refreshSpecificCompany);
  const refreshShared = useSharingContext((state) => state.refreshSharingSpecificCompany);
  /** The company that was last read, also without success; undefined while it is being read. */
  const [attemptedId, setAttemptedId] = useState<number>();
  /** The company, if reading it has failed. */
  const [failedId, setFailedId] = useState<number>();
  const refresh = useCallback(async () => {
    if (!(id > 0 && Number.isFinite(id))) return setAttemptedId(id);
    setAttemptedId(undefined);
    if (readOnly) await refreshShared(id);
    else {
      // Retries once: a number that was just paid for is only found this way.
      const current = (await refreshOwn(id)) ?? (await refreshOwn(id));
      setFailedId(current ? undefined : id);
    }
    setAttemptedId(id);
  }, [id, readOnly, refreshOwn, refreshShared]);
  useEffect(() => void refresh(), [refresh, group]);
  // Beside a chat there is no other refresh. An outdated record would offer a contact search that was already paid for
  // on another device.
  useOnReturn(refresh);

  let detailsState: 'loaded' | 'loading' | 'failed' = 'loaded';
  if (isStub(company)) detailsState = attemptedId === id ? 'failed' : 'loading';
  // Records of lists have neither customs records nor chats, and shared companies may never have chats.
  const isTradeMissing = detailsState === 'loaded' && failedId === id && company.trade_record === undefined;
  const areChatsKnown = company.chats !== undefined || (readOnly && detailsState === 'loaded');
  return { company, refresh, detailsState, isTradeMissing, areChatsKnown };
}
