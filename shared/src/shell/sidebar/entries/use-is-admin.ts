import { useEffect } from 'react';
import { useAuthContext } from '@/core/auth';
import { hasHandoffSessionRecord } from '@/core/session';
import { useNavigationContext } from '@/navigation/navigation-context';
import { isOrganizationAdmin } from '@/navigation/organization-role';

/** The user of this device who was an administrator at the last start. */
const KEY = 'sw.sidebar.administrator';

function remembered(): string | null {
  try {
    return localStorage.getItem(KEY);
  } catch {
    return null;
  }
}

/**
 * Administrators have two rows more in the sidebar. Until their record has come, the last start tells, so that no row
 * moves the list away from under the pointer.
 */
export function useIsAdmin(): boolean {
  const userId = useAuthContext((state) => state.authData?.userId);
  const isAdmin = useNavigationContext(({ userInfo }) => (userInfo ? isOrganizationAdmin(userInfo) : null));
  useEffect(() => {
    if (isAdmin === null || !userId || hasHandoffSessionRecord()) return;
    if (isAdmin === (remembered() === userId)) return;
    try {
      if (isAdmin) localStorage.setItem(KEY, userId);
      else localStorage.removeItem(KEY);
    } catch {
      // Then the rows come a moment later.
    }
  }, [isAdmin, userId]);
  return isAdmin ?? (userId !== undefined && remembered() === userId);
}
