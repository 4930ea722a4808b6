import { sizesIn } from '../../prospects/company-sizes';
import { importsLastYear, sortByImports } from './company';
import type { ScriptInput } from './script';

/** Answers questions about the companies that the user means from their data, such as "只要员工 50 人以上的". */
export function describeList({ text, companies }: ScriptInput): string {
  if (!companies.length)
    return '这个对话里还没有客户名单。以前找到的公司都在「客户」里，可以按国家、标签和联系人筛选。';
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
  const [first] = matching;
  if (!first) return `这 ${companies.length} 家里没有符合条件的公司。${more}`;
  const rows = matching.map(
    (company) =>
      `| ${company.display_name} | ${company.employees} | ${importsLastYear(company)} 票 | ${company.key_contact[0]?.name ?? '待挖掘'} |`,
  );
  return `这 ${companies.length} 家里，有 **${matching.length} 家**符合，按${isAboutSize ? '员工数' : '进口票数'}排列：

| 公司 | 员工数 | 近一年进口 | 联系人 |
| --- | --- | --- | --- |
${rows.join('\n')}

先联系 **${first.display_name}**，它${isAboutSize ? '规模最大' : '买得最多'}。${more}`;
}
