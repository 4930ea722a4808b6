import { useEffect, useState } from 'react';
import { loadedData, useReading, useStoredReading } from '@/core/reading';
import { useNavigationContext } from '@/navigation/navigation-context';
import { EVERY_RETURN, useOnReturn } from '@/platform/use-on-return';
import { getOrganizationPoints, readOrganizationUsers } from '../api';
import { useOrgContext } from '../store';

const SEARCH_DELAY_MS = 300;
const PAGE = { page_size: 20 };

/** The members on the page: all members of the store, or the search results. */
export function useMembers(orgId: number) {
  const members = useOrgContext((state) => (state.membersOf === orgId ? state.members : undefined));
  const membersFailed = useOrgContext((state) => state.membersFailed);
  const refreshMembers = useOrgContext((state) => state.refreshMembers);
  const ownName = useNavigationContext((state) => state.userInfo?.nickname);
  // The store has loaded the members at startup: refreshes new members and used points, also after the user's own
  // name has changed.
  useEffect(() => void refreshMembers(), [refreshMembers, ownName]);

  const [text, setText] = useState('');
  const typed = text.trim();
  const [debouncedText, setDebouncedText] = useState('');
  useEffect(() => {
    const timer = setTimeout(() => setDebouncedText(typed), SEARCH_DELAY_MS);
    return () => clearTimeout(timer);
  }, [typed]);
  // Clearing the field shows all members without delay.
  const keyword = typed && debouncedText;
  const searchResults = useReading(
    keyword ? ['team', 'search', orgId, keyword] : null,
    () => readOrganizationUsers(orgId, { ...PAGE, keyword }),
    { keepPreviousData: true, discardOnClose: true },
  );
  const seats = useReading(['team', 'seats', orgId], () => getOrganizationPoints(orgId));
  /** "重试" below the members also reads the figures above them. */
  const retryMembers = () => {
    if (seats.failure) void seats.retry();
    return refreshMembers();
  };
  const allMembers = useStoredReading(members, membersFailed, retryMembers);
  const refresh = () => void Promise.all([seats.retry(), keyword ? searchResults.retry() : undefined]);
  useOnReturn(() => {
    void refreshMembers();
    refresh();
  }, EVERY_RETURN);
  return {
    text,
    setText,
    isSearching: searchResults.isLoading,
    reading: keyword ? searchResults : allMembers,
    seats: loadedData(seats),
    /** For use after a change. The store refreshes its members itself. */
    refresh,
  };
}
