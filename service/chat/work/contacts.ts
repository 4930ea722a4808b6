import { searchContacts } from '../../prospects/invent';
import { marketOfCountry } from '../../prospects/markets';
import type { ProspectCompany } from '../../prospects/records';
import type { AnswerResult, Reply } from '../answer/reply';
import type { AnsweredInput, AnswerScript, ScriptInput, Work } from './script';

/** Points per company of a list; quoted companies have individual prices. */
const PRICE = 15;
const priceOf = ({ quotes }: ScriptInput, companies: readonly ProspectCompany[]) =>
  companies.reduce((sum, one) => sum + (quotes.length ? one.unlock_contacts_unit_points : PRICE), 0);

const hasContacts = ({ key_contact }: ProspectCompany) => key_contact.length > 0;
/** Companies whose contacts the user does not have. A search that found none is repeated only for attached companies. */
const incompleteIn = ({ companies, quotes, findCompany }: ScriptInput) =>
  companies.filter(
    (company) =>
      !findCompany(company.display_name) ||
      (!hasContacts(company) && (!company.company_empty || quotes.length > 0)),
  );

/** Adds contacts, unless an earlier search found none. */
function addContacts(company: ProspectCompany): ProspectCompany {
  if (company.company_empty || hasContacts(company)) return company;
  const key_contact = searchContacts(marketOfCountry(company.country_code), company);
  return { ...company, key_contact, company_empty: !key_contact.length };
}

const contactTable = (companies: readonly ProspectCompany[]): string =>
  [
    '| 公司 | 联系人 | 职位 | 邮箱 |',
    '| --- | --- | --- | --- |',
    ...companies.flatMap(({ display_name, key_contact }) =>
      key_contact
        .slice(0, companies.length > 3 ? 1 : undefined)
        .map(({ name, title, email }) => `| ${display_name} | ${name} | ${title} | ${email || '未公开'} |`),
    ),
  ].join('\n');

function runSearch(reply: Reply, input: ScriptInput): AnswerResult {
  const searched = incompleteIn(input);
  const found = searched.map(addContacts).filter(hasContacts);
  const companies = input.companies.map((one) => (searched.includes(one) ? addContacts(one) : one));
  reply.step('查找采购负责人', ['正在核对公开职位信息', '验证邮箱是否可用']).endSteps();
  reply.say(
    found.length
      ? `\n\n新找到 **${found.length} 家**公司的采购联系人：\n\n${contactTable(found)}`
      : '\n\n没有找到公开的采购联系人，这次不消耗小鱼干。',
  );
  // The client refreshes the quoted companies on these frames.
  if (input.quotes.length) for (const company of companies) reply.company(company);
  reply.chargePoints([{ title: '获取联系人', points: priceOf(input, found) }], { items: found.length });
  return { intent: ['contacts'], companies, batch: companies };
}

function decline(reply: Reply): AnswerResult {
  reply.say('\n\n好的，先不获取联系人。之后可以在公司详情里单独解锁需要的那几家。');
  return {};
}

/** Asks for approval first, because finding contacts costs points. */
export const contacts: Work = {
  label: '找联系人',
  words: /联系人|决策人|采购负责人/,
  needs: 'company',
  script(reply, input) {
    const searched = incompleteIn(input);
    const known = input.companies.filter((company) => hasContacts(company) && !searched.includes(company));
    const price = priceOf(input, searched);
    reply.step('整理公司名单', [`共 ${input.companies.length} 家`]);
    if (known.length) reply.say(`${contactTable(known)}\n\n`);
    if (!searched.length) {
      reply.endSteps().say(known.length ? '联系人都已经有了。' : '这些公司没有公开的采购联系人。');
      return { intent: ['contacts'] };
    }
    const { contacts: remembered } = input.rememberedChoices;
    if (remembered === 'approve' && price <= (input.points ?? Infinity)) return runSearch(reply, input);
    if (remembered === 'reject') return decline(reply);
    reply.say(`还有 ${searched.length} 家没有联系人。只对找到的收费，找不到的不消耗小鱼干。`);
    reply.ask({
      approval_scope: 'hunter_contacts_batch',
      approval_id: `ap-${input.newId('approval')}`,
      message: `是否继续获取 ${searched.length} 家公司的关键联系人？`,
      charge_details: [{ label: 'hunter_contacts', max_points: price }],
      allow_remember_today: true,
      remember_label: '记住我的选择，今天不再询问',
      options: [
        { label: `获取全部 ${searched.length} 家`, value: 0, credit: price },
        { label: '暂不获取', value: 1, credit: 0 },
      ],
    });
    return {};
  },
};

export const afterContactsApproval: AnswerScript<AnsweredInput> = (reply, input) =>
  input.answer.type === 'selection' && Number(input.answer.value) === 0
    ? runSearch(reply, input)
    : decline(reply);
