import { reasonOf } from '@/core/errors';
import { useToast } from '@/design/theme';
import { checkProspectContactWhatsapp } from '../data/calls/contacts';
import { channelText } from '../rules/contact-badges';
import { contactChannelErrorText, contactWhatsappState } from '../rules/contact-channels';
import { useEmailSearch } from './use-email-search';
import { useEmailVerification } from './use-email-verification';
import {
  usePendingContactActions,
  type ContactAction,
  type ContactActionOptions,
} from './use-pending-contact-actions';
import { usePhoneReveal } from './use-phone-reveal';

const WHATSAPP_MESSAGES = {
  confirmed: '已确认这个号码注册了 WhatsApp',
  not_registered: '这个号码未注册 WhatsApp',
  unknown: '校验完成，未确认',
};

/** The four actions of a contact card. Each runs once at a time. */
export function useContactActions(options: ContactActionOptions) {
  const { contact, companyBasicId, onUnlocked } = options;
  const pendingActions = usePendingContactActions(options);
  const toast = useToast();

  async function checkWhatsapp() {
    const response = await pendingActions.runAction('check', () =>
      checkProspectContactWhatsapp(companyBasicId, {
        name: contact.name,
        email: channelText(contact.email),
        phone: channelText(contact.phone),
      }),
    );
    if (!response) return;
    if (response.error !== undefined)
      return toast.error(
        contactChannelErrorText(response.errorCode, reasonOf(response, '校验失败，请稍后重试')),
      );
    onUnlocked();
    const state = contactWhatsappState(response.data.has_whatsapp);
    toast.showToast(WHATSAPP_MESSAGES[state], state === 'unknown' ? 'info' : 'success');
  }
  return {
    isBusy: (action: ContactAction) => pendingActions.busy.includes(action),
    search: useEmailSearch(options, pendingActions),
    verify: useEmailVerification(options, pendingActions),
    reveal: usePhoneReveal(options, pendingActions),
    check: checkWhatsapp,
  };
}
export type ContactActions = ReturnType<typeof useContactActions>;
