import { useEffect, useEffectEvent } from 'react';
import type { ApiResult, FailedResult } from '@/core/http';
import { isResponseLost } from '@/core/http/lost-response';
import type { ProspectCompany } from '../data/company';
import type { ProspectKeyContact } from '../data/key-contact';
import { unansweredOrder } from './unanswered-order';
import type { ContactActionOptions, PendingContactActions } from './use-pending-contact-actions';
import { useStoredContact } from './use-stored-contact';

const POLL_INTERVAL_MS = 3000;

interface PaidRequest {
  action: 'search' | 'verify';
  /** The name of its record on the device while the outcome is unknown. */
  recordName: string;
  send: () => Promise<ApiResult<ProspectCompany>>;
  /** Whether the stored contact has the result; undefined if the contact was removed. */
  hasResult: (stored: ProspectKeyContact | undefined) => boolean;
  /** By then the request has ended. */
  maxMs: number;
  /** The same after the response was lost. */
  maxMsAfterLoss: (response: FailedResult) => number;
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
  const { action, hasResult, maxMs, onOutcome } = request;
  const { resolve, pollContact } = useStoredContact(options);
  const order = unansweredOrder(request.recordName, key);

  async function awaitResult() {
    const waitMs = order.remainingMs(maxMs);
    if (!waitMs || hasResult(contact)) return order.forget();
    const company = await runAction(action, async () => {
      const updatedCompany = await pollContact(hasResult, POLL_INTERVAL_MS, waitMs);
      order.forget();
      return updatedCompany;
    });
    if (company) onOutcome({ data: company, status: 200 });
  }
  const awaitEarlierResult = useEffectEvent(awaitResult);
  useEffect(() => {
    if (canUnlock) void awaitEarlierResult();
  }, [key, canUnlock]);

  return async () => {
    if (order.remainingMs(maxMs)) return awaitResult();
    const response = await runAction(action, async () => {
      order.begin(maxMs);
      const outcome = await resolve(request.send(), hasResult);
      if (outcome.error !== undefined && isResponseLost(outcome)) order.keep(request.maxMsAfterLoss(outcome));
      else order.forget();
      return outcome;
    });
    if (!response) return;
    onOutcome(response);
    await awaitResult();
  };
}
