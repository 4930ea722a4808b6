import type { KbOnboardingSource } from '../onboarding/props';
import type { useKnowledgeBaseStore } from '../store';

/** How somebody tried to begin. The form goes away while it is sent, and comes back if that fails. */
export interface FirstAttempt {
  source: KbOnboardingSource;
  urls: string[];
  error: string | null;
}

type Account = ReturnType<typeof useKnowledgeBaseStore>;
const refused = new WeakMap<Account, FirstAttempt>();

/** The user had left the page by then: the next time it shows the address, and why it was refused. */
export const keepRefused = (account: Account, attempt: FirstAttempt): void =>
  void refused.set(account, attempt);

export function takeRefused(account: Account): FirstAttempt | null {
  const attempt = refused.get(account) ?? null;
  refused.delete(account);
  return attempt;
}
