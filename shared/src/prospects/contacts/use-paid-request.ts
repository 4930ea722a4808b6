import { useEffect, useEffectEvent } from 'react';
import type { ApiResult } from '@/core/http';
import { GATEWAY_TIMEOUT, isResponseLost, LATE_MS } from '@/core/http/lost-response';
import { awaitEarlier, KEPT_MS, unansweredRequests } from '@/core/http/unanswered-requests';
import { useIsMounted } from '@/platform/use-is-mounted';
import type { ProspectCompany } from '../data/company';
import type { ProspectKeyContact } from '../data/key-contact';
import type { ContactActionOptions, PendingContactActions } from './use-pending-contact-actions';
import { useStoredContact } from './use-stored-contact';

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
  const { resolve, readCompany, findUpdated } = useStoredContact(options);
  const isStillOpen = useIsMounted();
  const verifiedAt = contact.email_verified_at ?? '';

  /** Waits for the result of an earlier request and shows it, if there is one. */
  async function awaitResult() {
    const earlier = unansweredRequests.find(scope, key);
    if (!earlier) return undefined;
    const [verifiedBefore = verifiedAt] = earlier.known ?? [];
    const find = findUpdated((stored) => hasResult(stored, verifiedBefore));
    const outcome = await runAction(action, async () => {
      const found = await awaitEarlier(earlier, true, readCompany, find);
      if (!found.failure) unansweredRequests.forget(earlier.token);
      return found;
    });
    if (outcome?.result) onOutcome({ data: outcome.result, status: 200 });
    return outcome;
  }
  const awaitEarlierResult = useEffectEvent(awaitResult);
  useEffect(() => {
    if (canUnlock) void awaitEarlierResult();
  }, [key, canUnlock]);

  return async () => {
    const earlier = await awaitResult();
    if (earlier?.result || !isStillOpen()) return;
    if (earlier?.failure) return onOutcome(earlier.failure);
    const response = await runAction(action, async () => {
      const { token } = unansweredRequests.beginOne(scope, key, { known: [verifiedAt], ms: KEPT_MS });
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
