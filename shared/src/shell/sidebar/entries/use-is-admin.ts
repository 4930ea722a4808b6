import { useEffect } from 'react';
import { useAuthContext } from '@/core/auth';
import { hasHandoffSessionRecord } from '@/core/session';
import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
import { useNavigationContext } from '@/navigation/navigation-context';
import { isOrganizationAdmin } from '@/navigation/organization-role';

/** The id of the user, if an administrator, from the last start. */
const KEY = 'sw.sidebar.administrator';

const readStoredAdmin = () => readItemSync('localStorage', KEY);

/**
 * Whether the user is an administrator. Administrators have two more rows in the sidebar; until the user record
 * is loaded, the result of the last start applies, so that the rows do not shift.
 */
export function useIsAdmin(): boolean {
  const userId = useAuthContext((state) => state.authData?.userId);
  const isAdmin = useNavigationContext(({ userInfo }) => (userInfo ? isOrganizationAdmin(userInfo) : null));
  useEffect(() => {
    if (isAdmin === null || !userId || hasHandoffSessionRecord()) return;
    if (isAdmin !== (readStoredAdmin() === userId))
      writeItemSync('localStorage', KEY, isAdmin ? userId : null);
  }, [isAdmin, userId]);
  return isAdmin ?? (userId !== undefined && readStoredAdmin() === userId);
}
