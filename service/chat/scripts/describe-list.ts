import { countOf } from '../../edit-requests/read-request';
import { AT_MOST, sizesIn } from '../../prospects/company-sizes';
import { placeTest, withoutPlaces } from '../../prospects/markets';
import type { KeyContact, ProspectCompany } from '../../prospects/records';
import { chooseCompanies, importsLastYear, sortByImports } from './company';
import commonWords from './list-words.txt?raw';
import type { AnswerScript, ScriptInput } from './script';
import { FOUND_COMPANIES } from './understand';
import { says, wordingOf } from './wordings';

export const KIND = wordingOf('kind of company');

/** The contact that a text names, else the first one. */
const contactOf = ({ key_contact }: ProspectCompany, text: string): KeyContact | undefined =>
  key_contact.find(({ name }) => text.includes(name.split(' ')[0]!)) ?? key_contact[0];

type Read = (company: ProspectCompany, text: string) => string | undefined;
/** What the records of companies tell, by the words that ask for it. Every list has the first four. */
const FACTS: [words: RegExp, name: string, read: Read][] = [
  [/城市|地址|在哪|哪里|哪国|港口/, '所在地', ({ location }) => location],
  [/员工|多少人|几个人|人数|规模|多大|大不大/, '员工数', ({ employees }) => employees],
  [wordingOf('asks for imports'), '近一年进口', (one) => `${importsLastYear(one)} 票`],
  [/联系人|决策人|负责人|采购经理/, '联系人', (company, text) => contactOf(company, text)?.name],
  [wordingOf('asks for age'), '成立', (one) => one.check_findings?.founded.toString()],
  [/官网|网站|网址/, '官网', ({ domain, website_url }) => (website_url === 'unreachable' ? '' : domain)],
  [new RegExp(`做什么|干[嘛什啥]|主营|卖什么|卖啥|${KIND.source}`), '业务', ({ description }) => description],
  [/职[位务]|[是叫]老板/, '职位', (company, text) => contactOf(company, text)?.title],
  [/邮箱|[发写]信/, '邮箱', (company, text) => contactOf(company, text)?.email],
  [/联系过|[发写]过信|还?没联系(?!人|方)/, '触达', (one) => (one.outreach_agent_id ? '触达中' : undefined)],
  [/电话|号码/, '电话', (company, text) => contactOf(company, text)?.phone ?? company.phone],
];

/** Words of questions about a list; except for kinds of companies, they name no condition. */
const COMMON = new RegExp(
  `${KIND.source}|${FACTS.map(([words]) => words.source).join('|')}|\\d+|${commonWords.trim().replaceAll(/\s+/g, '|')}`,
  'g',
);

type Test = (company: ProspectCompany) => boolean;
const tells =
  (word: string): Test =>
  ({ description, key_contact }) =>
    description.split('，')[0]!.includes(word) ||
    key_contact.some(({ name }) => name.split(' ').includes(word));

const has =
  ([, , read]: (typeof FACTS)[number]): Test =>
  (company) =>
    Boolean(read(company, ''));

/** The companies of a list that a text means, and its words that their records do not tell: "仓库" in "有仓库的". */
function select(text: string, companies: readonly ProspectCompany[]) {
  let matching = [...companies];
  let isFiltered = false;
  const unknown: string[] = [];
  for (const clause of text.replaceAll(wordingOf('whether'), '有').split(/[，。,；;？?！!\s]+/)) {
    const isExcluded = says('drops', clause) !== says('denies', clause);
    const sizes = sizesIn(
      clause
        .replace(wordingOf('drops'), '')
        .replace(/太[小少]/, '小公司')
        .replace('大公司', '大的'),
    );
    const imports = countOf(clause, '[票次]');
    const rest = withoutPlaces(clause).replaceAll(COMMON, (word) => (KIND.test(word) ? ` ${word} ` : ' '));
    const words = rest.match(/\p{L}{2,}|[骗欠告价]/gu) ?? [];
    const known = words.filter((word) => companies.some(tells(word)) || (isExcluded && KIND.test(word)));
    const tests: Test[] = [
      ...known.map(tells),
      ...FACTS.filter(([asked]) => /[有没无带缺空过]|打不开/.test(clause) && asked.test(clause)).map(has),
      placeTest(clause) ?? [],
      sizes.length ? ({ employees }: ProspectCompany) => sizes.includes(employees) : [],
      imports ? (one: ProspectCompany) => importsLastYear(one) >= imports !== AT_MOST.test(clause) : [],
    ].flat();
    if (known.length < words.length && (tests.length || says('selects', clause) || says('drops', clause)))
      unknown.push(...words.filter((word) => !known.includes(word)));
    else if (tests.length) {
      matching = matching.filter((company) => tests.every((test) => test(company)) !== isExcluded);
      isFiltered = true;
    }
  }
  return { matching, isFiltered, unknown };
}

const COMPANY_WORK = /^(?:analysis|check|contacts|customs|compare)$|档案/;
/** Whether the records of companies answer a text that is rather understood as something else, or show that they cannot. */
export function isTold([meaning = '', ...others]: readonly string[], input: ScriptInput): boolean {
  const { text, companies, listed = companies, offered } = input;
  if (!companies.length || chooseCompanies(input) !== companies) return false;
  const { matching, isFiltered, unknown } = select(text, listed);
  const isAsked =
    meaning !== 'contacts' &&
    (meaning !== 'customs' || /多少|几[次票]/.test(text)) &&
    FACTS.some(([words]) => words.test(text));
  const isKnown = !unknown.length && (isFiltered || isAsked);
  if (listed.length === 1)
    return isKnown ? COMPANY_WORK.test(meaning) : meaning === 'analysis' && !says('asks for work', text);
  if (says('asks for work', text)) return false;
  if (COMPANY_WORK.test(meaning))
    return isKnown || meaning === 'compare' || (meaning !== 'contacts' && says('means several', text));
  if (offered || says('asks for others', text) || /^(?:mail|reply|plan)$/.test(meaning)) return false;
  const isSelection = matching.length > 0 && matching.length < listed.length && /的|[哪谁]/.test(text);
  return isKnown
    ? isSelection || meaning === 'buyers' || others.includes(FOUND_COMPANIES)
    : meaning === 'buyers' && /^(?:只|除了|不要|有没有|哪|把)/.test(text);
}

/** A table of companies with the facts that a text asks for. */
export function tableOf(companies: readonly ProspectCompany[], text = ''): string {
  const columns = FACTS.filter(([words], at) => at < 4 || words.test(text));
  const rows = companies.map((one) => [
    one.display_name,
    ...columns.map(([, , read]) => read(one, text) || '—'),
  ]);
  return [['公司', ...columns.map(([, name]) => name)], ['---', ...columns.map(() => '---')], ...rows]
    .map((cells) => `| ${cells.join(' | ')} |`)
    .join('\n');
}

/** Which company to write to first, whom, and why. */
export function startWith(company: ProspectCompany, reason: string): string {
  const [person] = company.key_contact;
  const name = `**${company.display_name}**${person ? ` 的 ${person.name}（${person.title}）` : ''}`;
  return `先联系 ${name}：${reason}近一年从中国进口 ${importsLastYear(company)} 票。`;
}

const size = ({ employees }: ProspectCompany): number => parseInt(employees, 10) || 0;
/** Answers questions about the companies that the user means from their data, such as "只要员工 50 人以上的". */
export function describeList({ text, companies, listed = companies }: ScriptInput): string {
  const [company] = listed;
  if (!company)
    return '没有找到这样的名单。以前找到的公司都在「客户」里，可以按国家、标签和联系人筛选；要找新的，直接说产品和国家，例如“找 5 家意大利的客户”。';
  const asked = FACTS.filter(([words]) => words.test(text));
  const { matching, isFiltered, unknown } = select(text, listed);
  const asksWhy = /为[什啥]|凭[什啥]|理由|依据/.test(text);
  const isQuestion = /有没有|是不是|[吗没不][啊呀呢]?$/.test(text);
  if (!isFiltered) unknown.push(...asked.flatMap((fact) => (listed.some(has(fact)) ? [] : fact[1])));
  const untold = `“${unknown.join('、')}”从名单里看不出来：先看官网，或者让我查其中一家的海关数据和背景。\n\n`;
  if (listed.length === 1) {
    const facts = (asked.length ? asked : FACTS.filter((fact) => has(fact)(company))).map(
      ([, name, read]) => `- **${name}**：${read(company, text) || '没有公开'}`,
    );
    const isRight = isQuestion && isFiltered ? (matching.length ? '是的。' : '不是。') : '';
    const answer = asksWhy ? `因为它买得多，近一年从中国进口 ${importsLastYear(company)} 票。` : isRight;
    return `${unknown.length ? untold : answer}${company.display_name}：\n\n${facts.join('\n')}`;
  }
  const rows = sortByImports(matching.length ? matching : listed);
  if (/[挑选留]/.test(text)) rows.splice(countOf(text, '[家个]') ?? Infinity);
  const isAboutSize = /最大|[个家谁]大|规模|员工/.test(text) && !/[量买]/.test(text);
  if (isAboutSize) rows.sort((one, other) => size(other) - size(one));
  // Who asks for addresses does not ask whom to write to first.
  const asksWhich = asked.every(([, name]) => /员工|进口/.test(name));
  const advice = matching.length
    ? asksWhich && startWith(rows[0]!, isAboutSize ? '规模最大，' : '买得最多，')
    : '要找新的公司，直接说“再找 5 家”；开始之前会先给你看价格。';
  if (/按(?:国家|地区)/.test(text))
    rows.sort((one, other) => (one.country_code < other.country_code ? -1 : 1));
  const count = matching.length === listed.length ? '都' : `里有 **${matching.length} 家**`;
  const found = matching.length
    ? `${isQuestion ? (/是/.test(text) ? '是的，' : '有，') : ''}这 ${listed.length} 家${count}符合`
    : `没有，这 ${listed.length} 家里没有符合的`;
  return `${unknown.length ? untold : ''}${isFiltered ? found : `一共 **${rows.length} 家**`}。${advice || ''}\n\n${tableOf(rows, text)}`;
}

/** Checks several companies, and offers a follow-up action for them. */
export const compareCompanies: AnswerScript = (reply, input) => {
  const companies = sortByImports(chooseCompanies(input));
  reply
    .step('逐一核对', [`共 ${companies.length} 家`, '官网可访问性', '近一年进口记录'])
    .endSteps()
    .say(
      `${companies.length} 家公司已核对完，按进口票数排列：\n\n${tableOf(companies, '官网')}\n\n可以从前面的开始：点下面的按钮，我会继续挖掘联系人或生成背景调查。`,
    )
    .chargePoints([{ title: '批量核对', points: 6 }]);
  return { intent: ['acquisition'], companies, batch: companies };
};
