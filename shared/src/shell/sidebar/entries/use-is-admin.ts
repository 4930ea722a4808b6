import { useEffect } from 'react';
import { useAuthContext } from '@/core/auth';
import { hasHandoffSessionRecord } from '@/core/session';
import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
import { useNavigationContext } from '@/navigation/navigation-context';
import { isOrganizationAdmin } from '@/navigation/organization-role';

/** The user of this device who was an administrator at the last start. */
const KEY = 'sw.sidebar.administrator';

const remembered = () => readItemSync('localStorage', KEY);

/**
 * Administrators have two rows more in the sidebar. Until their record has come, the last start tells, so that no row
 * moves the list away from under the pointer.
 */
export function useIsAdmin(): boolean {
  const userId = useAuthContext((state) => state.authData?.userId);
  const isAdmin = useNavigationContext(({ userInfo }) => (userInfo ? isOrganizationAdmin(userInfo) : null));
  useEffect(() => {
    if (isAdmin === null || !userId || hasHandoffSessionRecord()) return;
    if (isAdmin !== (remembered() === userId)) writeItemSync('localStorage', KEY, isAdmin ? userId : null);
  }, [isAdmin, userId]);
  return isAdmin ?? (userId !== undefined && remembered() === userId);
}
