import { currentSession } from '@/core/session/current-session';
import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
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
