import { useEffect, useRef } from 'react';
import { reasonOf } from '@/core/errors';
import { isOutcomeUnknown } from '@/core/http/lost-response';
import { getMorePointsText } from '@/credit/member-type';
import { useCreditStore } from '@/credit/store';
import { useToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { useIsMounted } from '@/platform/use-is-mounted';
import { revealProspectContactPhone } from '../data/calls/contacts';
import { channelText } from '../rules/contact-badges';
import { contactChannelErrorText, isContactChannelCode } from '../rules/contact-channels';
import { useStoredContact } from './use-stored-contact';
import type { PendingContactActions, ContactActionOptions } from './use-pending-contact-actions';

const RETRY_AFTER_MS = 4000;
const MAX_RETRIES = 4;
/**
 * Stored in place of the request id until the response to an order arrives. If it was lost, the next press first looks
 * for the number.
 */
const UNANSWERED = 'unanswered';

/**
 * Orders a contact's number and polls for it, at most five times. An order is charged once; further presses continue
 * it.
 */
export function usePhoneReveal(
  options: ContactActionOptions,
  { runAction, phoneRequest, readPhoneRequest, savePhoneRequest }: PendingContactActions,
): () => Promise<void> {
  const { contact, companyBasicId, onUnlocked } = options;
  const { pollContact, updateStored } = useStoredContact(options);
  const credit = useCreditStore();
  const toast = useToast();
  const retries = useRef<{ count: number; next?: ReturnType<typeof setTimeout> | undefined }>({ count: 0 });
  const isStillOpen = useIsMounted();
  useEffect(() => {
    const { current } = retries;
    return () => {
      clearTimeout(current.next);
      current.next = undefined;
    };
  }, []);

  /** Only the response may be lost: the number may still arrive, and another order would be charged too. */
  async function pollForNumber(): Promise<boolean> {
    const company = await pollContact(
      (person) => channelText(person?.phone) !== '',
      RETRY_AFTER_MS,
      MAX_RETRIES,
    );
    if (!company) return false;
    updateStored(company);
    toast.success('手机号已更新');
    return true;
  }

  /** Returns undefined if the number of an earlier order has arrived. */
  async function order() {
    const storedRequest = readPhoneRequest();
    if (storedRequest === UNANSWERED && (await pollForNumber())) return undefined;
    const requestId = storedRequest === UNANSWERED ? undefined : storedRequest;
    if (!requestId) savePhoneRequest(UNANSWERED);
    return revealProspectContactPhone(companyBasicId, {
      name: contact.name,
      email: channelText(contact.email),
      requestId,
    });
  }

  async function reveal() {
    const { current } = retries;
    clearTimeout(current.next);
    current.next = undefined;
    const response = await runAction('reveal', order);
    if (!response) return;
    if (response.error !== undefined) {
      const isRefused = isContactChannelCode(response.errorCode) || !isOutcomeUnknown(response);
      const reason = reasonOf(response, '获取失败，请稍后重试');
      toast.error(contactChannelErrorText(response.errorCode, reason, getMorePointsText(credit.getState())));
      if (isRefused) savePhoneRequest(undefined);
      // The order may have been accepted.
      else await runAction('reveal', pollForNumber);
      return emitCrossPlatformEvent('credit_done');
    }
    const { status, request_id, charged, points_charged } = response.data;
    const isPending = status === 'pending';
    savePhoneRequest(isPending ? (request_id ?? readPhoneRequest()) : undefined);
    if (isPending && request_id && current.count < MAX_RETRIES) {
      if (!isStillOpen()) return;
      current.count += 1;
      current.next = setTimeout(() => void latest.current(), RETRY_AFTER_MS);
      return toast.success('正在获取手机号，稍等一下');
    }
    current.count = 0;
    onUnlocked();
    if (isPending) return toast.info('手机号仍在获取中，请稍后再看');
    if (charged) emitCrossPlatformEvent('credit_done');
    const points = charged ? (points_charged ?? 0) : 0;
    toast.success(points > 0 ? `手机号已更新，扣 ${points} 小鱼干` : '手机号已更新');
  }

  /** A delayed retry uses the latest contact. */
  const latest = useRef(reveal);
  const hasPhone = channelText(contact.phone) !== '';
  useEffect(() => {
    latest.current = reveal;
    // The number arrived with the company's record after the last request: the order is complete and charged.
    if (!hasPhone || !phoneRequest || retries.current.next) return;
    savePhoneRequest(undefined);
    emitCrossPlatformEvent('credit_done');
  });
  return reveal;
}
