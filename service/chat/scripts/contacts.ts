import { searchContacts } from '../../prospects/invent';
import { marketOfCountry } from '../../prospects/markets';
import type { ProspectCompany } from '../../prospects/records';
import type { AnswerResult, Reply } from '../answer/reply';
import { chooseCompanies } from './company';
import { isApproved, type AnsweredInput, type AnswerScript, type ScriptInput } from './script';

/** Points per company of a list; quoted companies have individual prices. */
const PRICE = 15;
const priceOf = ({ quotes }: ScriptInput, companies: readonly ProspectCompany[]) =>
  companies.reduce((sum, one) => sum + (quotes.length ? one.unlock_contacts_unit_points : PRICE), 0);

const hasContacts = ({ key_contact }: ProspectCompany) => key_contact.length > 0;

/** Adds contacts unless the company has some or an earlier search found none. */
const addContacts = (company: ProspectCompany): ProspectCompany => {
  const key_contact =
    hasContacts(company) || company.company_empty
      ? company.key_contact
      : searchContacts(marketOfCountry(company.country_code), company);
  return { ...company, key_contact, company_empty: !key_contact.length };
};

/** Companies whose contacts the user does not have yet: those without any, and invented ones. */
const incompleteIn = (input: ScriptInput, companies: readonly ProspectCompany[]) =>
  companies.filter((company) => !hasContacts(company) || !input.companies.includes(company));

const contactTable = (companies: readonly ProspectCompany[]) =>
  `| 公司 | 联系人 | 职位 | 邮箱 |
| --- | --- | --- | --- |
${companies
  .flatMap(({ display_name, key_contact }) =>
    key_contact.map(
      ({ name, title, email }) => `| ${display_name} | ${name} | ${title} | ${email || '未公开'} |`,
    ),
  )
  .join('\n')}`;

/** Asks for approval first, because finding contacts costs points. */
export const findContacts: AnswerScript = (reply, input) => {
  const companies = chooseCompanies(input);
  const searched = incompleteIn(input, companies);
  const count = searched.length;
  const price = priceOf(input, searched);
  reply.step('整理公司名单', [`共 ${companies.length} 家公司，核对现有联系人`]);
  if (!count) {
    reply.endSteps().say(`联系人已经有了，这次不消耗小鱼干：\n\n${contactTable(companies)}`);
    return { intent: ['contacts'] };
  }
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

function runContactSearch(reply: Reply, input: ScriptInput): AnswerResult {
  const chosen = chooseCompanies(input);
  const companies = chosen.map(addContacts);
  const companiesWithContacts = companies.filter(hasContacts);
  const paid = incompleteIn(input, chosen).map(addContacts).filter(hasContacts);
  const isVerified = companiesWithContacts
    .flatMap(({ key_contact }) => key_contact)
    .every(({ email_status }) => email_status === 'valid');
  reply.step('查找采购负责人', ['正在核对公开职位信息', '验证邮箱是否可用']).endSteps();
  if (!companiesWithContacts.length)
    reply.say('\n\n没有找到公开的采购联系人，这次不消耗小鱼干。可以先写给官网上的公司邮箱。');
  else
    reply.say(`\n\n已找到 **${companiesWithContacts.length} 家**公司的采购联系人：

${contactTable(companiesWithContacts)}

${isVerified ? '邮箱都通过了可达性验证。' : ''}建议先发给职位最接近采购的人，主题写清楚品类和数量，不要群发。`);
  // The client refreshes the quoted companies on these frames.
  if (input.quotes.length) for (const company of companies) reply.company(company);
  reply.chargePoints([{ title: '获取联系人', points: priceOf(input, paid) }], { items: paid.length });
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
