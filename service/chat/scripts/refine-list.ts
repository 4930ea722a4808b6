import { sizesIn } from '../../prospects/company-sizes';
import { importsLastYear, sortByImports } from './company';
import type { ScriptInput } from './script';

/** "只要员工 50 人以上的": a condition for companies already found, not a request for new ones. */
const CONDITION = /^(?:我?只(?:要|看|留|保留)|筛选?出)/;

/** Applies a condition to the chat's latest list; undefined if the text names none that the list can answer. */
export function refineList({ text, card, companies }: ScriptInput): string | undefined {
  if (!card || !CONDITION.test(text)) return undefined;
  const sizes = sizesIn(text);
  const needsMail = /邮箱/.test(text);
  const needsContact = /联系人|决策人|负责人/.test(text);
  if (!sizes.length && !needsMail && !needsContact) return undefined;
  const matching = sortByImports(
    companies.filter(
      ({ employees, key_contact }) =>
        (!sizes.length || sizes.includes(employees)) &&
        (!needsContact || key_contact.length > 0) &&
        (!needsMail || key_contact.some(({ email_status }) => email_status === 'valid')),
    ),
  );
  const more = '要找新的公司，直接说“再找 5 家”；在那之前不会消耗小鱼干。';
  if (!matching.length) return `「${card.title}」里没有符合条件的公司。${more}`;
  const rows = matching.map(
    (company) =>
      `| ${company.display_name} | ${company.employees} | ${importsLastYear(company)} 票 | ${company.key_contact[0]?.name ?? '待挖掘'} |`,
  );
  return `「${card.title}」的 ${companies.length} 家里，有 **${matching.length} 家**符合：

| 公司 | 员工数 | 近一年进口 | 联系人 |
| --- | --- | --- | --- |
${rows.join('\n')}

${more}`;
}
