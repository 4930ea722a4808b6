import { onFirstUse } from '@/platform/on-first-use';
import { currentSession } from '../session/current-session';

/**
 * Imports the actions of an account store at the first use. If the user's session ends meanwhile, the caller waits forever: the next
 * user has stores of their own, and must not run what this one has started.
 */
export function accountActions<Actions>(load: () => Promise<Actions>): () => Promise<Actions> {
  const loadOnce = onFirstUse(load);
  const never = new Promise<never>(() => undefined);
  return async () => currentSession().until(loadOnce(), never);
}
