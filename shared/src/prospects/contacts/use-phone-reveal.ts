import { useEffect, useRef } from 'react';
import { reasonOf } from '@/core/errors';
import { isResponseLost, isPermanentRefusal } from '@/core/http/lost-response';
import { wayToPoints } from '@/credit/member-type';
import { useCreditStore } from '@/credit/store';
import { useToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { useIsMounted } from '@/platform/use-is-mounted';
import { revealProspectContactPhone } from '../data/calls/contacts';
import { channelText } from '../rules/contact-badges';
import { contactChannelErrorText, isContactChannelCode } from '../rules/contact-channels';
import { useStoredContact } from './use-stored-contact';
import type { ContactWork, ContactWorkOptions } from './use-work';

const REASK_AFTER_MS = 4000;
const MOST_REASKS = 4;
/**
 * Stands for an order whose answer has not come, or was lost. The next press looks for its number before it orders
 * again.
 */
const UNANSWERED = 'unanswered';

/**
 * Orders somebody's number and asks for it until it is there, at most five times. One order costs once: every further
 * press goes on with it.
 */
export function usePhoneReveal(
  options: ContactWorkOptions,
  { during, phoneRequest, currentRequest, notePhoneRequest }: ContactWork,
): () => Promise<void> {
  const { contact, companyBasicId, onUnlocked } = options;
  const { awaitThem, show } = useStoredContact(options);
  const credit = useCreditStore();
  const toast = useToast();
  const reasks = useRef<{ count: number; next?: ReturnType<typeof setTimeout> | undefined }>({ count: 0 });
  const isStillOpen = useIsMounted();
  useEffect(() => {
    const { current } = reasks;
    return () => {
      clearTimeout(current.next);
      current.next = undefined;
    };
  }, []);

  /** Only the answer may have been lost: the number is on its way, and another order would be paid for, too. */
  async function awaitNumber(): Promise<boolean> {
    const company = await awaitThem(
      (person) => channelText(person?.phone) !== '',
      REASK_AFTER_MS,
      MOST_REASKS,
    );
    if (!company) return false;
    show(company);
    toast.success('手机号已更新');
    return true;
  }

  async function order() {
    const known = currentRequest();
    if (known === UNANSWERED && (await awaitNumber())) return undefined;
    const requestId = known === UNANSWERED ? undefined : known;
    if (!requestId) notePhoneRequest(UNANSWERED);
    return revealProspectContactPhone(companyBasicId, {
      name: contact.name,
      email: channelText(contact.email),
      requestId,
    });
  }

  async function reveal() {
    const { current } = reasks;
    clearTimeout(current.next);
    current.next = undefined;
    const answer = await during('reveal', order);
    if (!answer) return;
    if (answer.error !== undefined) {
      // Else the order may have been taken: a service that is overloaded says nothing about it.
      const isRefused =
        isContactChannelCode(answer.errorCode) ||
        (!isResponseLost(answer) && (answer.status < 400 || isPermanentRefusal(answer.status)));
      const reason = reasonOf(answer, '获取失败，请稍后重试');
      toast.error(contactChannelErrorText(answer.errorCode, reason, wayToPoints(credit.getState())));
      if (isRefused) notePhoneRequest(undefined);
      else await during('reveal', awaitNumber);
      return emitCrossPlatformEvent('credit_done');
    }
    const { status, request_id, charged, points_charged } = answer.data;
    const isPending = status === 'pending';
    notePhoneRequest(isPending ? (request_id ?? currentRequest()) : undefined);
    if (isPending && request_id && current.count < MOST_REASKS) {
      if (!isStillOpen()) return;
      current.count += 1;
      current.next = setTimeout(() => void latest.current(), REASK_AFTER_MS);
      return toast.success('正在获取手机号，稍等一下');
    }
    current.count = 0;
    onUnlocked();
    if (isPending) return toast.info('手机号仍在获取中，请稍后再看');
    if (charged) emitCrossPlatformEvent('credit_done');
    const points = charged ? (points_charged ?? 0) : 0;
    toast.success(points > 0 ? `手机号已更新，扣 ${points} 小鱼干` : '手机号已更新');
  }

  /** A question that was put off is about the contact as it is by then. */
  const latest = useRef(reveal);
  const hasPhone = channelText(contact.phone) !== '';
  useEffect(() => {
    latest.current = reveal;
    // The number came with the company, after the last question: the order is over, and it has been paid for.
    if (!hasPhone || !phoneRequest || reasks.current.next) return;
    notePhoneRequest(undefined);
    emitCrossPlatformEvent('credit_done');
  });
  return reveal;
}
