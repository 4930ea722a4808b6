import { useEffect, useEffectEvent } from 'react';
import type { ApiResult } from '@/core/http';
import { GATEWAY_TIMEOUT, isResponseLost, LATE_MS } from '@/core/http/lost-response';
import { remainingWaitMs, unansweredRequests } from '@/core/http/unanswered-requests';
import { withWaitingNotice } from '@/core/http/waiting-notice';
import { useIsMounted } from '@/platform/use-is-mounted';
import type { ProspectCompany } from '../data/company';
import type { ProspectKeyContact } from '../data/key-contact';
import type { ContactActionOptions, PendingContactActions } from './use-pending-contact-actions';
import { useStoredContact } from './use-stored-contact';

const POLL_INTERVAL_MS = 3000;
/** Short, because the request may not have reached the service. */
const LATE_MS_AFTER_BREAK = 12_000;

interface PaidRequest {
  action: 'search' | 'verify';
  /** The scope of its unanswered requests, whose items are the keys of contacts. */
  scope: string;
  send: () => Promise<ApiResult<ProspectCompany>>;
  /**
   * Whether the stored contact has the result; undefined if the contact was removed.
   * @param verifiedBefore when the address had been verified before the request; empty if never
   */
  hasResult: (stored: ProspectKeyContact | undefined, verifiedBefore: string) => boolean;
  onOutcome: (response: ApiResult<ProspectCompany>) => void;
}

/**
 * A paid request about a contact's address. While an earlier one may continue at the service, also one from before a reload or from
 * another window, its result is awaited instead, because a second one would be charged too.
 */
export function usePaidRequest(
  options: ContactActionOptions,
  { runAction, key }: PendingContactActions,
  request: PaidRequest,
): () => Promise<void> {
  const { contact, canUnlock } = options;
  const { action, scope, hasResult, onOutcome } = request;
  const { resolve, pollContact } = useStoredContact(options);
  const isStillOpen = useIsMounted();
  const verifiedAt = contact.email_verified_at ?? '';

  /** Returns whether an earlier request has done what a press would ask for, or the user has left while waiting for it. */
  async function awaitResult(): Promise<boolean> {
    const earlier = unansweredRequests.find(scope, key);
    if (!earlier) return false;
    const waitMs = remainingWaitMs(earlier, true);
    const [verifiedBefore = verifiedAt] = earlier.known ?? [];
    const company = await runAction(action, async () => {
      const updatedCompany = await withWaitingNotice(() =>
        pollContact((stored) => hasResult(stored, verifiedBefore), POLL_INTERVAL_MS, waitMs),
      );
      unansweredRequests.forget(earlier.token);
      return updatedCompany;
    });
    if (company) onOutcome({ data: company, status: 200 });
    return company !== undefined || !isStillOpen();
  }
  const awaitEarlierResult = useEffectEvent(awaitResult);
  useEffect(() => {
    if (canUnlock) void awaitEarlierResult();
  }, [key, canUnlock]);

  return async () => {
    if (await awaitResult()) return;
    const response = await runAction(action, async () => {
      const { token } = unansweredRequests.beginOne(scope, key, { known: [verifiedAt] });
      const outcome = await resolve(request.send(), (stored) => hasResult(stored, verifiedAt));
      if (isResponseLost(outcome))
        unansweredRequests.keep(token, outcome.status === GATEWAY_TIMEOUT ? LATE_MS : LATE_MS_AFTER_BREAK);
      else unansweredRequests.forget(token);
      return outcome;
    });
    if (!response) return;
    onOutcome(response);
    await awaitResult();
  };
}
