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

const hasContacts = ({ key_contact }: Pick<ProspectCompany, 'key_contact'>) => key_contact.length > 0;

/** Adds contacts unless the company has some or an earlier search found none. */
const addContacts = (company: ProspectCompany): ProspectCompany => {
  const key_contact =
    hasContacts(company) || company.company_empty
      ? company.key_contact
      : searchContacts(marketOfCountry(company.country_code), company);
  return { ...company, key_contact, company_empty: !key_contact.length };
};

/** Companies whose contacts the user may still get: invented ones, and those not searched yet, unless he insists by quoting them. */
const incompleteIn = (input: ScriptInput, companies: readonly ProspectCompany[]) =>
  companies.filter(
    (company) =>
      !input.companies.includes(company) ||
      (!hasContacts(company) && (!company.company_empty || input.quotes.length > 0)),
  );

/** The job titles of people that users ask for. */
const TITLES: [words: RegExp, titles: RegExp][] = [
  [/老板|CEO|总经理|创始人|拍板|做主|说了算/i, /Director/],
  [/采购|买手|进货/, /Purchas|Sourcing|Buyer/],
];
/** The contacts of companies: those with the wanted title, else all, else the company itself. */
function contactTable(companies: readonly ProspectCompany[], text: string): string {
  const isOther = /不在|离职|换|别的/.test(text);
  const titles = TITLES.find(([words]) => !isOther && words.test(text))?.[1] ?? /(?:)/;
  const rows = companies.flatMap(({ display_name, phone, email_addresses: [email], key_contact }) => {
    const wanted = key_contact.filter(({ title }) => titles.test(title));
    const company = { name: '没有公开', title: '', email, phone };
    return (wanted.length ? wanted : hasContacts({ key_contact }) ? key_contact : [company])
      .slice(0, companies.length > 3 ? 1 : undefined)
      .map((one) =>
        [display_name, one.name, one.title, one.email || '未公开', one.phone || `总机 ${phone}`].join(' | '),
      );
  });
  return `| 公司 | 联系人 | 职位 | 邮箱 | 电话 |
| --- | --- | --- | --- | --- |
${rows.map((row) => `| ${row} |`).join('\n')}`;
}

/** Asks for approval first, because finding contacts costs points. */
export const findContacts: AnswerScript = (reply, input) => {
  const companies = chooseCompanies(input);
  const searched = incompleteIn(input, companies);
  const known = companies.filter((company) => !searched.includes(company));
  const count = searched.length;
  const price = priceOf(input, searched);
  reply.step('整理公司名单', companies.length > 1 ? [] : [`公司：${companies[0]?.display_name}`]);
  if (known.length) reply.say(`${contactTable(known, input.text)}\n\n`);
  if (!count) {
    reply
      .endSteps()
      .say(
        '手机号和 WhatsApp 在「客户」里打开这家公司查：点「获取手机号」或「打开 WhatsApp」，按钮上写着价格。',
      );
    return { intent: ['contacts'] };
  }
  if (input.rememberedChoices.contacts === 'approve') return runContactSearch(reply, input);
  if (input.rememberedChoices.contacts === 'reject') return declineContacts(reply);
  reply.say(
    `${searched.map(({ display_name }) => display_name).join('、')} 还没有联系人，我可以补全，包括姓名、职位和验证过的邮箱。只对找到的收费，找不到的不消耗小鱼干。`,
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
  const found = incompleteIn(input, chosen).map(addContacts).filter(hasContacts);
  reply.step('查找采购负责人', ['正在核对公开职位信息', '验证邮箱是否可用']).endSteps();
  if (!found.length)
    reply.say('\n\n没有找到公开的采购联系人，这次不消耗小鱼干。可以先写给官网上的公司邮箱。');
  else
    reply.say(`\n\n新找到 **${found.length} 家**公司的采购联系人：

${contactTable(found, input.text)}

建议先发给职位最接近采购的人，主题写清楚品类和数量，不要群发。`);
  // The client refreshes the quoted companies on these frames.
  if (input.quotes.length) for (const company of companies) reply.company(company);
  reply.chargePoints([{ title: '获取联系人', points: priceOf(input, found) }], { items: found.length });
  return { intent: ['contacts'], companies, batch: companies };
}

function declineContacts(reply: Reply): AnswerResult {
  reply.say('\n\n好的，先不获取联系人。名单已经保留，你之后可以在公司详情里单独解锁需要的那几家。');
  return {};
}

export const afterContactsApproval: AnswerScript<AnsweredInput> = (reply, input) =>
  isApproved(input) ? runContactSearch(reply, input) : declineContacts(reply);
