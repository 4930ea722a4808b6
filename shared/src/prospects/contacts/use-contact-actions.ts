import { useEffect, useEffectEvent } from 'react';
import { isUserReadableText, reasonOf } from '@/core/errors';
import type { ApiResult } from '@/core/http';
import { outcomeOf } from '@/core/http/lost-answer';
import { poll } from '@/core/http/poll';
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

/** Longer than a search takes: whatever has not come by then is not on its way. */
const SEARCH_LASTS_MS = 60_000;
const LOOK_EVERY_MS = 3000;

const hasEmail = (person: ProspectKeyContact): boolean => channelText(person.email) !== '';
/** Nothing more is to be found; nor for somebody who is gone. */
const isSearched = (person: ProspectKeyContact | undefined): boolean =>
  !person || hasEmail(person) || person.has_email === false;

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

  const { begunSearch } = work;
  async function search() {
    const answer = await work.during('search', async () => {
      begunSearch.keep(Date.now());
      const outcome = await ask(unlockProspectContact(companyBasicId, { name, personId }), hasEmail);
      begunSearch.drop();
      return outcome;
    });
    if (answer) tellFound(answer);
  }

  /** A reload has cut off the answer. Pressed again, the search would be paid for twice: what it finds is waited for. */
  const resumeSearch = useEffectEvent(async (begunAt: number) => {
    if (isSearched(contact) || Date.now() - begunAt > SEARCH_LASTS_MS) return begunSearch.drop();
    const company = await work.during('search', async () => {
      const outcome = await poll({
        ask: () => getProspectCompanyDetail(companyBasicId),
        ended: (now) => isSearched(personIn(now)),
        every: LOOK_EVERY_MS,
        atMost: SEARCH_LASTS_MS / LOOK_EVERY_MS,
        failuresAllowed: Infinity,
      });
      begunSearch.drop();
      return outcome.end === 'done' ? outcome.answer : undefined;
    });
    if (company) tellFound({ data: company, status: 200 });
  });
  const { value: begunAt } = begunSearch;
  useEffect(() => {
    if (begunAt !== undefined && options.canUnlock) void resumeSearch(begunAt);
  }, [begunAt, options.canUnlock]);

  function tellFound(answer: ApiResult<ProspectCompany>) {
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
    if (found && !hasEmail(found)) toast.info(NOT_FOUND);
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
