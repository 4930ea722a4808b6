import { currentSession } from '@/core/session/current-session';
import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
import { navigation, subscribeRoute } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { toValidIds } from './enrolment/valid-ids';

const KEY = 'sw.outreach.new_assistant_companies';
const userId = () => currentSession().userId ?? '';

/**
 * The companies that the user has selected for a new assistant, stored for this window until they belong to a draft or the quick start
 * is left. The user's id comes first: when another user signs in elsewhere, this window reloads and keeps them.
 */
export function readNewAssistantCompanies(): number[] {
  const [owner, ...ids] = readItemSync('sessionStorage', KEY)?.split(',') ?? [];
  return owner === userId() ? toValidIds(ids) : [];
}
export const storeNewAssistantCompanies = (ids: readonly number[]): void =>
  writeItemSync('sessionStorage', KEY, ids.length ? [userId(), ...ids].join() : null);

/** Opens the quick start for these companies. They are also forgotten if the user leaves before its screen has loaded. */
export function openNewAssistant(companyIds: readonly number[]): void {
  storeNewAssistantCompanies(companyIds);
  navigation.navigate(NAVIGATION_ROUTES.OUTREACH_NEW);
  const stop = subscribeRoute(() => {
    if (navigation.isCurrentRoute(NAVIGATION_ROUTES.OUTREACH_NEW)) return;
    stop();
    storeNewAssistantCompanies([]);
  });
}
