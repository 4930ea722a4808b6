import { searchContacts } from '../../prospects/invent';
import { marketOfCountry } from '../../prospects/markets';
import type { ProspectCompany } from '../../prospects/records';
import type { AnswerResult, Reply } from '../answer/reply';
import { chooseCompanies } from './company';
import { isApproved, type AnsweredInput, type AnswerScript, type ScriptInput } from './script';

/** Number of companies to look at when the chat has no list. */
const DEFAULT_COUNT = 5;
/** Points per company of a list; quoted companies have individual prices. */
const PRICE = 15;
const priceOf = ({ quotes }: ScriptInput, companies: readonly ProspectCompany[], count: number) =>
  quotes.length
    ? companies.reduce((sum, company) => sum + company.unlock_contacts_unit_points, 0)
    : count * PRICE;

const hasContacts = ({ key_contact }: ProspectCompany) => key_contact.length > 0;

/** Adds contacts unless the company has some or an earlier search found none. */
const addContacts = (company: ProspectCompany): ProspectCompany => {
  const key_contact =
    hasContacts(company) || company.company_empty
      ? company.key_contact
      : searchContacts(marketOfCountry(company.country_code), company);
  return { ...company, key_contact, company_empty: !key_contact.length };
};

/** Asks for approval first, because finding contacts costs points. */
export const findContacts: AnswerScript = (reply, input) => {
  const count = input.count ?? (input.companies.length || DEFAULT_COUNT);
  const price = priceOf(input, input.companies, count);
  reply.step('整理公司名单', [`共 ${count} 家公司，核对现有联系人`]);
  const [only] = input.companies;
  if (!input.quotes.length && count === 1 && only && hasContacts(only)) return showKnownContacts(reply, only);
  if (input.rememberedChoices.contacts === 'approve') return runContactSearch(reply, input);
  if (input.rememberedChoices.contacts === 'reject') return declineContacts(reply);
  reply.say(
    `我可以为名单里的 **${count} 家**公司补全采购联系人，包括姓名、职位和验证过的邮箱。只对找到的收费，找不到的不消耗小鱼干。`,
  );
  reply.ask({
    approval_scope: 'hunter_contacts_batch',
    approval_id: `ap-${input.newId('approval')}`,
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

function showKnownContacts(reply: Reply, { display_name, key_contact }: ProspectCompany): AnswerResult {
  const rows = key_contact.map(({ name, title, email }) => `| ${name} | ${title} | ${email || '未公开'} |`);
  reply.endSteps().say(`${display_name} 的联系人已经有了，这次不消耗小鱼干：

| 联系人 | 职位 | 邮箱 |
| --- | --- | --- |
${rows.join('\n')}`);
  return { intent: ['contacts'] };
}

function runContactSearch(reply: Reply, input: ScriptInput): AnswerResult {
  const current = chooseCompanies(input, DEFAULT_COUNT);
  const companies = current.map(addContacts);
  const companiesWithContacts = companies.filter(hasContacts);
  const alreadyKnown = new Set(input.quotes.length ? current.filter(hasContacts).map(({ id }) => id) : []);
  const paid = companiesWithContacts.filter(({ id }) => !alreadyKnown.has(id));
  const rows = companiesWithContacts.map(
    ({ display_name, key_contact: [person] }) =>
      `| ${display_name} | ${person?.name} | ${person?.title} | ${person?.email} |`,
  );
  reply.step('查找采购负责人', ['正在核对公开职位信息', '验证邮箱是否可用']).endSteps()
    .say(`\n\n已找到 **${companiesWithContacts.length} 家**公司的采购联系人：

| 公司 | 联系人 | 职位 | 邮箱 |
| --- | --- | --- | --- |
${rows.join('\n')}

邮箱都通过了可达性验证。建议先发给职位最接近采购的人，主题写清楚品类和数量，不要群发。`);
  // The client refreshes the quoted companies on these frames.
  if (input.quotes.length) for (const company of companies) reply.company(company);
  reply.chargePoints([{ title: '获取联系人', points: priceOf(input, paid, paid.length) }], {
    items: companiesWithContacts.length,
  });
  return {
    intent: ['contacts'],
    companies,
    batch: companies.map(({ id, display_name }) => ({ id, display_name })),
  };
}

function declineContacts(reply: Reply): AnswerResult {
  reply.say('\n\n好的，先不获取联系人。名单已经保留，你之后可以在公司详情里单独解锁需要的那几家。');
  return {};
}

export const afterContactsApproval: AnswerScript<AnsweredInput> = (reply, input) =>
  isApproved(input) ? runContactSearch(reply, input) : declineContacts(reply);
