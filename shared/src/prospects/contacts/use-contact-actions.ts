import { isUserReadableText, reasonOf } from '@/core/errors';
import type { ApiResult } from '@/core/http';
import { outcomeOf } from '@/core/http/lost-answer';
import { useToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { getProspectCompanyDetail } from '../data/calls/companies';
import {
  checkProspectContactWhatsapp,
  unlockProspectContact,
  verifyProspectContactEmail,
} from '../data/calls/contacts';
import type { ProspectCompany } from '../data/company';
import { normalizeCompanyKeyContactList, type ProspectKeyContact } from '../data/key-contact';
import { channelText } from '../rules/contact-badges';
import { contactChannelErrorText, contactWhatsappState } from '../rules/contact-channels';
import { useCustomerStore } from '../store/store';
import { usePhoneReveal } from './use-phone-reveal';
import { useWork, type ContactAction, type ContactWorkOptions } from './use-work';

const NOT_FOUND = '未找到邮箱';
const WHATSAPP_NEWS = {
  confirmed: '已确认这个号码注册了 WhatsApp',
  not_registered: '这个号码未注册 WhatsApp',
  unknown: '校验完成，未确认',
};

/** The four things that a card can do for its contact, each once at a time. */
export function useContactActions(options: ContactWorkOptions) {
  const { contact, companyBasicId, onUnlocked } = options;
  const { name, person_id: personId, contact_uid } = contact;
  const email = channelText(contact.email);
  const work = useWork(options);
  const toast = useToast();
  const customers = useCustomerStore();
  const personIn = (company: ProspectCompany): ProspectKeyContact | undefined =>
    normalizeCompanyKeyContactList(company.key_contact).find((person) =>
      contact_uid ? person.contact_uid === contact_uid : person.name === name,
    );

  /** What was paid for shows at once: reading the company anew may fail, and the deed would be offered again. */
  const show = ({ key_contact }: ProspectCompany) => {
    if (key_contact) customers.getState().patchCompany(companyBasicId, { key_contact });
  };
  const ask = async (
    deed: Promise<ApiResult<ProspectCompany>>,
    isDone: (person: ProspectKeyContact) => boolean,
  ): Promise<ApiResult<ProspectCompany>> =>
    outcomeOf(
      await deed,
      () => getProspectCompanyDetail(companyBasicId),
      (company) => {
        const person = personIn(company);
        return person && isDone(person) ? company : undefined;
      },
    );

  async function search() {
    const answer = await work.during('search', () =>
      ask(unlockProspectContact(companyBasicId, { name, personId }), (person) =>
        Boolean(channelText(person.email)),
      ),
    );
    if (!answer) return;
    if (answer.error === undefined) show(answer.data);
    // After a refusal, too: it may be about points that were spent elsewhere.
    emitCrossPlatformEvent('credit_done', {});
    onUnlocked();
    // Nobody was found; the general words for this status speak of deleted content.
    if (answer.error !== undefined && answer.status === 404)
      return toast.info(isUserReadableText(answer.error) ? answer.error : NOT_FOUND);
    if (answer.error !== undefined)
      return toast.showErrorNotice(answer, { fallback: '解锁失败，请稍后重试' });
    const found = personIn(answer.data);
    if (found && !channelText(found.email)) toast.info(NOT_FOUND);
    else toast.success('联系人邮箱已解锁');
  }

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
    search,
    verify,
    reveal: usePhoneReveal(options, work),
    check,
  };
}
export type ContactActions = ReturnType<typeof useContactActions>;
