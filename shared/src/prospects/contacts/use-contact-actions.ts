import { reasonOf } from '@/core/errors';
import { useToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { checkProspectContactWhatsapp, verifyProspectContactEmail } from '../data/calls/contacts';
import { channelText } from '../rules/contact-badges';
import { contactChannelErrorText, contactWhatsappState } from '../rules/contact-channels';
import { useEmailSearch } from './use-email-search';
import { usePhoneReveal } from './use-phone-reveal';
import { useStoredContact } from './use-stored-contact';
import { useWork, type ContactAction, type ContactWorkOptions } from './use-work';

const WHATSAPP_NEWS = {
  confirmed: '已确认这个号码注册了 WhatsApp',
  not_registered: '这个号码未注册 WhatsApp',
  unknown: '校验完成，未确认',
};

/** The four things that a card can do for its contact, each once at a time. */
export function useContactActions(options: ContactWorkOptions) {
  const { contact, companyBasicId, onUnlocked } = options;
  const { name, person_id: personId } = contact;
  const email = channelText(contact.email);
  const work = useWork(options);
  const toast = useToast();
  const { ask, show } = useStoredContact(options);

  async function verify() {
    const answer = await work.during('verify', () =>
      ask(
        verifyProspectContactEmail(companyBasicId, { name, email, personId }),
        (person) => person.email_verified_at !== contact.email_verified_at,
      ),
    );
    if (!answer) return;
    emitCrossPlatformEvent('credit_done', {});
    if (answer.error !== undefined)
      return toast.showErrorNotice(answer, { fallback: '验证失败，请稍后重试' });
    show(answer.data);
    onUnlocked();
    toast.success('邮箱验证已更新');
  }

  async function check() {
    const answer = await work.during('check', () =>
      checkProspectContactWhatsapp(companyBasicId, { name, email, phone: channelText(contact.phone) }),
    );
    if (!answer) return;
    if (answer.error !== undefined)
      return toast.error(contactChannelErrorText(answer.errorCode, reasonOf(answer, '校验失败，请稍后重试')));
    onUnlocked();
    toast.success(WHATSAPP_NEWS[contactWhatsappState(answer.data.has_whatsapp)]);
  }

  return {
    isBusy: (action: ContactAction) => work.busy.includes(action),
    search: useEmailSearch(options, work),
    verify,
    reveal: usePhoneReveal(options, work),
    check,
  };
}
export type ContactActions = ReturnType<typeof useContactActions>;
