import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { reasonOf } from '@/core/errors';
import type { FailedResult } from '@/core/http';
import { awaitResult, isResponseLost, LATE_MS } from '@/core/http/lost-response';
import { awaitEarlier, KEPT_MS, unansweredRequests } from '@/core/http/unanswered-requests';
import { CHANGE_TIMEOUT_MS } from '@/core/timeouts';
import { getMorePointsText } from '@/credit/member-type';
import { useCreditStore } from '@/credit/store';
import { useToast } from '@/design/theme';
import { navigationContext } from '@/navigation/navigation-context';
import { emitCrossPlatformEvent } from '@/platform/events';
import { useIsMounted } from '@/platform/use-is-mounted';
import { revealProspectContactPhone, type PhoneReveal } from '../data/calls/contacts';
import type { ProspectCompany } from '../data/company';
import type { ProspectKeyContact } from '../data/key-contact';
import { channelText } from '../rules/contact-badges';
import { contactChannelErrorText, isContactChannelCode } from '../rules/contact-channels';
import { useStoredContact } from './use-stored-contact';
import type { PendingContactActions, ContactActionOptions } from './use-pending-contact-actions';

const RETRY_AFTER_MS = 4000;
const MAX_RETRIES = 4;
/** The scope of orders without a response, whose items are the keys of contacts. */
const SCOPE = 'phone';
/** The number usually arrives within this time, even if the order was accepted late. */
const SEARCH_MS = LATE_MS + MAX_RETRIES * RETRY_AFTER_MS;
/** Stored by versions until 1.5.131 in place of the request id, while the response was missing. */
const UNANSWERED = 'unanswered';

const hasNumber = (stored?: ProspectKeyContact): boolean => channelText(stored?.phone) !== '';

/**
 * Orders a contact's number. Until it is found, the service returns the id of the order; requests with this id continue it and are
 * not charged again. A press sends at most five requests.
 */
export function usePhoneReveal(
  options: ContactActionOptions,
  { runAction, key, busy, phoneRequest, readPhoneRequest, savePhoneRequest }: PendingContactActions,
): () => Promise<void> {
  const { contact, companyBasicId, onUnlocked } = options;
  const { readCompany, findUpdated, updateStored } = useStoredContact(options);
  const credit = useCreditStore();
  const navigation = navigationContext.useStoreApi();
  const toast = useToast();
  const isStillOpen = useIsMounted();

  const retryCount = useRef(0);
  /** A new object for each retry; null if none is to follow. */
  const [nextRetry, setNextRetry] = useState<object | null>(null);
  const retry = useEffectEvent(() => void reveal());
  useEffect(() => {
    if (!nextRetry) return undefined;
    const timer = setTimeout(() => retry(), RETRY_AFTER_MS);
    return () => clearTimeout(timer);
  }, [nextRetry]);

  /** Returns whether the number of an order without a response has arrived. */
  function showArrived(company: ProspectCompany | undefined): boolean {
    if (!company) return false;
    updateStored(company);
    toast.success('手机号已更新');
    return true;
  }

  /** Returns undefined if the number of an earlier order has arrived, or the user has left while waiting for it. */
  async function order() {
    const stored = readPhoneRequest();
    const requestId = stored === UNANSWERED ? undefined : stored;
    const request = unansweredRequests.beginOne(SCOPE, key);
    const keep = (lateMs: number) => unansweredRequests.keep(request.token, lateMs, { ms: KEPT_MS });
    if ((request.isRepeated || stored === UNANSWERED) && !requestId) {
      const { result, failure } = await awaitEarlier(request, true, readCompany, findUpdated(hasNumber));
      if (showArrived(result)) return undefined;
      // A user who has left meanwhile may have ordered the number again elsewhere.
      if (!isStillOpen()) return keep(0);
      if (failure) return failure;
    }
    keep(CHANGE_TIMEOUT_MS);
    const response = await revealProspectContactPhone(companyBasicId, {
      name: contact.name,
      email: channelText(contact.email),
      requestId,
    });
    // `endOrder` forgets a successful order when the number is shown.
    if (response.error === undefined) return response;
    if (isContactChannelCode(response.errorCode)) unansweredRequests.forget(request.token);
    // Nothing was ordered. The next press looks only once whether an earlier order has brought the number.
    else if (!isResponseLost(response)) keep(0);
    return response;
  }

  async function reveal() {
    setNextRetry(null);
    const response = await runAction('reveal', order);
    if (!response) return;
    if (response.error === undefined) showResult(response.data);
    else await handleFailure(response);
  }

  async function handleFailure(response: FailedResult) {
    // Other refusals, such as of too many requests, do not end a pending order.
    if (isContactChannelCode(response.errorCode)) savePhoneRequest(undefined);
    else if (isResponseLost(response)) {
      // Only the response may be lost: the number may still arrive, and another order would be charged too.
      const look = await runAction('reveal', () =>
        awaitResult(readCompany, findUpdated(hasNumber), SEARCH_MS),
      );
      if (showArrived(look?.result)) return emitCrossPlatformEvent('credit_done');
      if (!isStillOpen()) return;
    }
    const reason = reasonOf(response, '获取失败，请稍后重试');
    const topUpText = getMorePointsText(credit.getState(), navigation.getState().userInfo);
    toast.error(contactChannelErrorText(response.errorCode, reason, topUpText));
    emitCrossPlatformEvent('credit_done');
  }

  function showResult({ status, request_id, charged, points_charged = 0 }: PhoneReveal) {
    const isPending = status === 'pending';
    savePhoneRequest(isPending ? (request_id ?? readPhoneRequest()) : undefined);
    if (isPending && request_id && retryCount.current < MAX_RETRIES) {
      if (!isStillOpen()) return;
      retryCount.current += 1;
      setNextRetry({});
      return toast.success('正在获取手机号，稍等一下');
    }
    retryCount.current = 0;
    onUnlocked();
    if (isPending) return toast.info('手机号仍在获取中，请稍后再看');
    if (charged) emitCrossPlatformEvent('credit_done');
    toast.success(
      charged && points_charged > 0 ? `手机号已更新，扣 ${points_charged} 小鱼干` : '手机号已更新',
    );
  }

  /** The number can also arrive with the company's record. The order is then complete and charged; a retry would start another. */
  const endOrder = useEffectEvent(() => {
    const unanswered = unansweredRequests.find(SCOPE, key);
    if (phoneRequest === undefined && !unanswered) return;
    setNextRetry(null);
    if (unanswered) unansweredRequests.forget(unanswered.token);
    savePhoneRequest(undefined);
    emitCrossPlatformEvent('credit_done');
  });
  // A running request still needs the order's id.
  const canEndOrder = channelText(contact.phone) !== '' && !busy.includes('reveal');
  useEffect(() => {
    if (canEndOrder) endOrder();
  }, [canEndOrder, key, phoneRequest]);
  return reveal;
}
