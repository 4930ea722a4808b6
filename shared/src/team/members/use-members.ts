import { useEffect, useState } from 'react';
import { useReading } from '@/core/reading';
import { useNavigationContext } from '@/navigation/navigation-context';
import { useOnReturn } from '@/platform/use-on-return';
import { getOrganizationPoints, readOrganizationUsers } from '../api';
import { useOrgContext } from '../store';

const SEARCH_WAIT_MS = 300;
const PAGE = { page_size: 20 };

/** The members that the page shows: all that the store holds, or those that a search finds. */
export function useMembers(orgId: number) {
  const members = useOrgContext((state) => (state.membersOf === orgId ? state.members : undefined));
  const membersFailed = useOrgContext((state) => state.membersFailed);
  const refreshMembers = useOrgContext((state) => state.refreshMembers);
  const ownName = useNavigationContext((state) => state.userInfo?.nickname);
  // The store has read them when the client was started: since then they have joined, and spent points. The user may
  // take another name over this page.
  useEffect(() => void refreshMembers(), [refreshMembers, ownName]);

  const [text, setText] = useState('');
  const typed = text.trim();
  const [waited, setWaited] = useState('');
  useEffect(() => {
    const wait = setTimeout(() => setWaited(typed), SEARCH_WAIT_MS);
    return () => clearTimeout(wait);
  }, [typed]);
  // An emptied field needs no waiting.
  const keyword = typed && waited;
  const found = useReading(
    keyword ? ['team', 'search', orgId, keyword] : null,
    () => readOrganizationUsers(orgId, { ...PAGE, keyword }),
    { keepPreviousData: true, discardOnClose: true },
  );
  const seats = useReading(['team', 'seats', orgId], () => getOrganizationPoints(orgId));
  const refresh = () => void Promise.all([seats.retry(), keyword ? found.retry() : undefined]);
  useOnReturn(() => {
    void refreshMembers();
    refresh();
  }, 0);
  return {
    text,
    setText,
    isSearching: found.isLoading,
    reading: keyword
      ? { data: found.data, failure: found.failure, retry: found.retry }
      : { data: members, failure: membersFailed, retry: () => refreshMembers() },
    seats: seats.data,
    /** After a change; the store has read its members itself. */
    refresh,
  };
}
