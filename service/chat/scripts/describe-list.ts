import { countOf } from '../../edit-requests/read-request';
import { sizesIn } from '../../prospects/company-sizes';
import type { ProspectCompany } from '../../prospects/records';
import { chooseCompanies, importsLastYear, sortByImports } from './company';
import type { ScriptInput } from './script';

/** What the records of companies tell, by the words that ask for it. */
const FACTS: [words: RegExp, name: string, read: (company: ProspectCompany) => string | undefined][] = [
  [/员工|多少人|几个人|人数|规模|多大|大不大/, '员工数', ({ employees }) => employees],
  [/成立|注册|创[立办]|哪一?年|[几少]年|历史/, '成立', (one) => one.check_findings?.founded.toString()],
  [/官网|网站|网址/, '官网', ({ domain }) => domain],
  [/城市|地址|在哪|哪里|哪国/, '所在地', ({ location }) => location],
  [/做什么|干[嘛什啥]|主营|卖什么|卖啥/, '业务', ({ description }) => description],
  [/邮箱/, '邮箱', ({ key_contact: [person] }) => person?.email],
  [/电话|号码/, '电话', ({ key_contact: [person], phone }) => person?.phone ?? phone],
];
/** Questions that these facts do not answer. */
const NEEDS_WORK =
  /靠谱|官司|诉讼|欠|风险|信用|骗|背[景调]|底细|真|分析|值得|适合|竞争|新闻|最近|采购|老板|联系/;
/** Whether a text only asks for facts about companies that the user has. */
export const asksForFacts = (input: ScriptInput): boolean =>
  input.companies.length > 0 &&
  chooseCompanies(input) === input.companies &&
  !NEEDS_WORK.test(input.text) &&
  FACTS.slice(0, 5).some(([words]) => words.test(input.text));

/** Answers questions about the companies that the user means from their data, such as "只要员工 50 人以上的". */
export function describeList({ text, companies }: ScriptInput): string {
  if (!companies.length)
    return '这个对话里还没有客户名单。以前找到的公司都在「客户」里，可以按国家、标签和联系人筛选。';
  const asked = FACTS.filter(([words]) => words.test(text));
  if (companies.length === 1 && asked.length)
    return asked.reduce(
      (lines, [, name, read]) =>
        `${lines}\n- **${name}**：${read(companies[0]!) || '做一次背景调查就能查到'}`,
      `${companies[0]!.display_name}：\n`,
    );
  const sizes = sizesIn(text);
  const matching = sortByImports(
    companies.filter(
      ({ employees, key_contact }) =>
        (!sizes.length || sizes.includes(employees)) &&
        (!/联系人|决策人|负责人/.test(text) || key_contact.length > 0) &&
        (!/邮箱/.test(text) || key_contact.some(({ email_status }) => email_status === 'valid')),
    ),
  );
  const more = '要找新的公司，直接说“再找 5 家”；开始之前会先给你看价格。';
  const isAboutSize = /最大|规模|员工/.test(text) && !/[量买]/.test(text);
  if (isAboutSize)
    matching.sort((one, other) => (parseInt(other.employees, 10) || 0) - (parseInt(one.employees, 10) || 0));
  if (/[挑选]/.test(text)) matching.splice(countOf(text, '[家个]') ?? Infinity);
  const [first] = matching;
  if (!first) return `这 ${companies.length} 家里没有符合条件的公司。${more}`;
  const columns = [...new Set([FACTS[0]!, ...asked])];
  const rows = matching.map((company) => {
    const facts = columns.map(([, , read]) => read(company) || '未知').join(' | ');
    return `| ${company.display_name} | ${facts} | ${importsLastYear(company)} 票 | ${company.key_contact[0]?.name ?? '待挖掘'} |`;
  });
  const isFiltered = matching.length < companies.length;
  return `${isFiltered ? `这 ${companies.length} 家里，有 **${matching.length} 家**符合` : `一共 **${matching.length} 家**`}，按${isAboutSize ? '员工数' : '进口票数'}排列：

| 公司 | ${columns.map(([, name]) => name).join(' | ')} | 近一年进口 | 联系人 |
| --- |${' --- |'.repeat(columns.length)} --- | --- |
${rows.join('\n')}

先联系 **${first.display_name}**，它${isAboutSize ? '规模最大' : '买得最多'}。${more}`;
}
