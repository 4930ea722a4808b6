import { chatOfList } from '../chat/chat-of-list';
import { defineJob, HttpError, json, letterSum, routes, SECOND, type Call, type World } from '../core';
import { bookPoints, requirePoints, spendPoints } from '../credit/ledger';
import type { KeyContact, ProspectCompany } from './records';
import { companiesOf } from './seed';
import { detailedCompany } from './response-bodies';
import { visibleCompanies } from './visible-companies';

const CHARGES = {
  search: { points: 10, title: '搜索联系人邮箱' },
  verification: { points: 1, title: '验证联系人邮箱' },
  phone: { points: 50, title: '获取手机号' },
};

/** A fixed number per contact, so that repeated searches have the same result. */
const fixedNumber = ({ contact_uid }: KeyContact, range: number) => letterSum(contact_uid) % range;

function requestedContact(call: Call): { company: ProspectCompany; person: KeyContact } {
  const company = visibleCompanies(call).find(({ id }) => String(id) === call.params['id']);
  if (!company) throw new HttpError(404, '这条潜客不存在，可能已被删除，刷新后再试', 50004);
  const findBy = (field: 'person_id' | 'email' | 'name') =>
    call.text(field) ? company.key_contact.find((one) => one[field] === call.text(field)) : undefined;
  const person = findBy('person_id') ?? findBy('email') ?? findBy('name');
  if (!person) throw new HttpError(404, '没找到这条联系人，刷新后再试', 50014);
  return { company, person };
}

/** A charge for a contact, booked for the chat in which the company was found. */
const chargeFor = (world: World, user_id: string, company: ProspectCompany, kind: keyof typeof CHARGES) => ({
  user_id,
  operation: '获取联系人' as const,
  ...CHARGES[kind],
  item_count: 1,
  chat_id: chatOfList(world, user_id, company.chat_card_ids) ?? null,
});

/** Invents a phone number with the company's country code. */
const inventPhone = (company: ProspectCompany, person: KeyContact) =>
  `${company.phone.split(' ')[0]} 6${fixedNumber(person, 90) + 10} 555 0${100 + (company.id % 900)}`;

interface PhoneOrder {
  payer: string;
  /** Owner of the company record. */
  owner: string;
  company_id: number;
  contact_uid: string;
  /** The price is included only in the first response with the number. */
  isReported?: boolean;
}
/** One order per contact; a repeated request continues the existing order. */
const phoneOrders = defineJob<PhoneOrder>('contact-phone', {
  stages: { searching: 6 * SECOND },
  finish(world, { payer, owner, company_id, contact_uid }, { at }) {
    const company = companiesOf(world, owner).find(({ id }) => id === company_id);
    const person = company?.key_contact.find((candidate) => candidate.contact_uid === contact_uid);
    if (!company || !person || person.phone) return;
    person.phone = inventPhone(company, person);
    person.phone_revealed_at = new Date(at).toISOString();
    bookPoints(world, { ...chargeFor(world, payer, company, 'phone'), points: -CHARGES.phone.points });
  },
});

function revealPhone(call: Call) {
  const { company, person } = requestedContact(call);
  const { contact_uid } = person;
  const order = phoneOrders
    .all(call.world)
    .find(({ data }) => data.company_id === company.id && data.contact_uid === contact_uid);
  // The number was paid for, but has been deleted since.
  if (order?.done) person.phone ||= inventPhone(company, person);
  if (person.phone) {
    const isFirstReport = order?.done === true && !order.data.isReported;
    if (isFirstReport) order.data.isReported = true;
    return {
      data: {
        status: 'ready',
        charged: isFirstReport,
        points_charged: isFirstReport ? CHARGES.phone.points : 0,
      },
    };
  }
  if (fixedNumber(person, 5) === 4) throw new HttpError(404, '该联系人没有公开直拨数据', 50024);
  if (!order) requirePoints(call.world, call.me, CHARGES.phone.points);
  const newOrder = { payer: call.me, owner: company.user_id, company_id: company.id, contact_uid };
  const { id } = order ?? phoneOrders.start(call.world, newOrder);
  return json({ data: { status: 'pending', request_id: `phone-${id}`, charged: false } }, 202);
}

export default routes((on) => {
  on.post('/prospect/companies/:id/unlock-contact', (call) => {
    const { company, person } = requestedContact(call);
    if (!person.email.includes('@')) {
      if (!person.has_email || fixedNumber(person, 3) === 2) {
        person.has_email = false;
        throw new HttpError(404, '未找到该联系人的邮箱');
      }
      spendPoints(call.world, chargeFor(call.world, call.me, company, 'search'));
      const name = person.name.toLowerCase().replaceAll(/[^a-z0-9]+/g, '.');
      Object.assign(person, { email: `${name}@${company.domain}`, email_locked: false });
      Object.assign(person, { email_status: 'valid', email_verified_at: call.world.time() });
    }
    return { data: detailedCompany(call.world, company) };
  });
  on.post('/prospect/companies/:id/verify-contact-email', (call) => {
    const { company, person } = requestedContact(call);
    if (!person.email.includes('@')) throw new HttpError(400, '该联系人没有可验证的邮箱');
    spendPoints(call.world, chargeFor(call.world, call.me, company, 'verification'));
    person.email_status = fixedNumber(person, 6) === 5 ? 'invalid' : 'valid';
    person.email_verified_at = call.world.time();
    return { data: detailedCompany(call.world, company) };
  });
  on.post('/prospect/companies/:id/contact-phone', revealPhone);
  on.post('/prospect/companies/:id/contact-whatsapp', (call) => {
    const { person } = requestedContact(call);
    if (!person.phone) throw new HttpError(400, '这个联系人还没有手机号', 50023);
    const has_whatsapp = [true, true, false, null][fixedNumber(person, 4)] ?? null;
    // Any text in `whatsapp` counts as a confirmed account.
    person.whatsapp = has_whatsapp ? person.phone : null;
    person.whatsapp_status = has_whatsapp === null ? 'unknown' : has_whatsapp ? 'valid' : 'invalid';
    person.whatsapp_checked_at = call.world.time();
    return { data: { has_whatsapp } };
  });
});
