import { useAuthContext } from '@/core/auth';
import { useKbBuildGift } from '@/knowledge-base/build-gift';
import { MAIN_ENTRIES } from './main-entries';
import { useIsAdmin } from './use-is-admin';

const WITHOUT_TEAM = MAIN_ENTRIES.filter(({ id }) => id !== 'team');

/** The user's areas, and whether to advertise the free membership for a first knowledge base. */
export function useMainEntries() {
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  const isAdmin = useIsAdmin();
  const { showPromo } = useKbBuildGift(isSignedIn);
  return { entries: isAdmin ? MAIN_ENTRIES : WITHOUT_TEAM, showPromo };
}
