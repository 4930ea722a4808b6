import { useEffect, useEffectEvent } from 'react';
import { reasonOf } from '@/core/errors';
import { isResponseLost, LATE_MS } from '@/core/http/lost-response';
import { useToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { checkProspectContactWhatsapp, verifyProspectContactEmail } from '../data/calls/contacts';
import type { ProspectCompany } from '../data/company';
import type { ProspectKeyContact } from '../data/key-contact';
import { channelText } from '../rules/contact-badges';
import { contactChannelErrorText, contactWhatsappState } from '../rules/contact-channels';
import { unansweredOrder } from './unanswered-order';
import { useEmailSearch } from './use-email-search';
import { usePhoneReveal } from './use-phone-reveal';
import { useStoredContact } from './use-stored-contact';
import {
  usePendingContactActions,
  type ContactAction,
  type ContactActionOptions,
} from './use-pending-contact-actions';

const POLL_INTERVAL_MS = 3000;
const MAX_VERIFICATION_MS = 12_000;

const WHATSAPP_MESSAGES = {
  confirmed: '已确认这个号码注册了 WhatsApp',
  not_registered: '这个号码未注册 WhatsApp',
  unknown: '校验完成，未确认',
};

/** The four actions of a contact card. Each runs once at a time. */
export function useContactActions(options: ContactActionOptions) {
  const { contact, companyBasicId, canUnlock, onUnlocked } = options;
  const { name, person_id: personId } = contact;
  const email = channelText(contact.email);
  const pendingActions = usePendingContactActions(options);
  const toast = useToast();
  const { resolve, updateStored, pollContact } = useStoredContact(options);

  const hasNewVerification = (person: ProspectKeyContact | undefined): boolean =>
    person !== undefined && person.email_verified_at !== contact.email_verified_at;
  const order = unansweredOrder('email_verification', pendingActions.key);
  async function verify() {
    const response = await pendingActions.runAction('verify', async () => {
      order.begin(LATE_MS);
      const request = verifyProspectContactEmail(companyBasicId, { name, email, personId });
      const outcome = await resolve(request, hasNewVerification);
      if (isResponseLost(outcome)) order.keep(MAX_VERIFICATION_MS);
      else order.forget();
      return outcome;
    });
    if (!response) return;
    emitCrossPlatformEvent('credit_done', {});
    if (response.error === undefined) return showVerified(response.data);
    toast.showErrorNotice(response, { fallback: '验证失败，请稍后重试' });
    await awaitVerification();
  }
  /** Keeps the action busy while it may continue at the service, even after a reload: a second one would be charged too. */
  async function awaitVerification() {
    const waitMs = order.remainingMs(LATE_MS);
    if (!waitMs) return;
    const company = await pendingActions.runAction('verify', async () => {
      const updatedCompany = await pollContact(hasNewVerification, POLL_INTERVAL_MS, waitMs);
      order.forget();
      return updatedCompany;
    });
    if (!company) return;
    emitCrossPlatformEvent('credit_done', {});
    showVerified(company);
  }
  const resumeVerification = useEffectEvent(awaitVerification);
  useEffect(() => {
    if (canUnlock) void resumeVerification();
  }, [pendingActions.key, canUnlock]);
  function showVerified(company: ProspectCompany) {
    updateStored(company);
    onUnlocked();
    toast.success('邮箱验证已更新');
  }

  async function check() {
    const response = await pendingActions.runAction('check', () =>
      checkProspectContactWhatsapp(companyBasicId, { name, email, phone: channelText(contact.phone) }),
    );
    if (!response) return;
    if (response.error !== undefined)
      return toast.error(
        contactChannelErrorText(response.errorCode, reasonOf(response, '校验失败，请稍后重试')),
      );
    onUnlocked();
    toast.success(WHATSAPP_MESSAGES[contactWhatsappState(response.data.has_whatsapp)]);
  }

  return {
    isBusy: (action: ContactAction) => pendingActions.busy.includes(action),
    search: useEmailSearch(options, pendingActions),
    verify,
    reveal: usePhoneReveal(options, pendingActions),
    check,
  };
}
export type ContactActions = ReturnType<typeof useContactActions>;
