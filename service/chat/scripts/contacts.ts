import { findPeople } from '../../prospects/invent';
import { marketOfCountry } from '../../prospects/markets';
import type { ProspectCompany } from '../../prospects/records';
import type { Ending, Reply } from '../answer/reply';
import { companiesOf } from './company';
import type { Answered, Asked, Script } from './script';

/** How many companies it looks at when the chat has no list. */
const USUAL = 5;
/** For a company of a list; one that is quoted has a price of its own. */
const PRICE = 15;
const priceOf = ({ quotes }: Asked, companies: readonly ProspectCompany[], count: number) =>
  quotes.length
    ? companies.reduce((sum, company) => sum + company.unlock_contacts_unit_points, 0)
    : count * PRICE;

const isKnown = ({ key_contact }: ProspectCompany) => key_contact.length > 0;

/** Looks where nobody is known yet, and nobody has looked in vain. */
const withPeople = (company: ProspectCompany): ProspectCompany => {
  const key_contact =
    isKnown(company) || company.company_empty
      ? company.key_contact
      : findPeople(marketOfCountry(company.country_code), company);
  return { ...company, key_contact, company_empty: !key_contact.length };
};

/** Looking up the people behind companies costs points, so it asks first. */
export const findContacts: Script = (reply, asked) => {
  const count = asked.count ?? (asked.listed.length || USUAL);
  const price = priceOf(asked, asked.listed, count);
  reply.step('整理公司名单', [`共 ${count} 家公司，核对现有联系人`]);
  if (asked.remembered.contacts === 'approve') return lookUp(reply, asked);
  if (asked.remembered.contacts === 'reject') return leave(reply);
  reply.say(
    `我可以为名单里的 **${count} 家**公司补全采购联系人，包括姓名、职位和验证过的邮箱。只对找到的收费，找不到的不消耗小鱼干。`,
  );
  reply.ask({
    approval_scope: 'hunter_contacts_batch',
    approval_id: `ap-${asked.newId('approval')}`,
    message: `是否继续获取 ${count} 家公司的关键联系人？`,
    charge_details: [{ label: 'hunter_contacts', max_points: price }],
    allow_remember_today: true,
    remember_label: '记住我的选择，今天不再询问',
    options: [
      { label: `获取全部 ${count} 家`, value: 0, credit: price },
      { label: '暂不获取', value: 1, credit: 0 },
    ],
  });
  return {};
};

function lookUp(reply: Reply, asked: Asked): Ending {
  const before = companiesOf(asked, USUAL);
  const companies = before.map(withPeople);
  const found = companies.filter(isKnown);
  const old = new Set(asked.quotes.length ? before.filter(isKnown).map(({ id }) => id) : []);
  const paid = found.filter(({ id }) => !old.has(id));
  const rows = found.map(
    ({ display_name, key_contact: [person] }) =>
      `| ${display_name} | ${person?.name} | ${person?.title} | ${person?.email} |`,
  );
  reply.step('查找采购负责人', ['正在核对公开职位信息', '验证邮箱是否可用']).ready()
    .say(`\n\n已找到 **${found.length} 家**公司的采购联系人：

| 公司 | 联系人 | 职位 | 邮箱 |
| --- | --- | --- | --- |
${rows.join('\n')}

邮箱都通过了可达性验证。建议先发给职位最接近采购的人，主题写清楚品类和数量，不要群发。`);
  // The client reads the quoted ones again on it.
  if (asked.quotes.length) for (const company of companies) reply.company(company);
  reply.charge([{ title: '获取联系人', points: priceOf(asked, paid, paid.length) }], {
    items: found.length,
  });
  return {
    intent: ['contacts'],
    companies,
    batch: companies.map(({ id, display_name }) => ({ id, display_name })),
  };
}

function leave(reply: Reply): Ending {
  reply.say('\n\n好的，先不获取联系人。名单已经保留，你之后可以在公司详情里单独解锁需要的那几家。');
  return {};
}

export const afterContactsApproval: Script<Answered> = (reply, answered) =>
  answered.words.length && Number(answered.answer.value) === 0 ? lookUp(reply, answered) : leave(reply);
