import { findingsAbout } from '../../background-check/findings';
import { fill } from '../../outreach/texts/sentence';
import { countryName } from '../../prospects/markets';
import type { Topic } from '../../prospects/topic';
import template from './check-report.md?raw';
import { recordsLastYear, suppliersIn } from './company';

/** The report of a background check, dated `time`. */
export function checkReport(topic: Topic, time: string): string {
  const { company, market, product } = topic;
  const imports = recordsLastYear(topic, time);
  const suppliers = suppliersIn(imports);
  const [mainSupplier = { name: '', count: 0 }] = suppliers;
  const [person] = company.key_contact;
  return fill(template, {
    ...findingsAbout(company),
    name: company.display_name,
    country: countryName(company.country_code) || market.name,
    city: company.location.split(',')[0]!,
    employees: company.employees ? `${company.employees} 人` : '未公开',
    domain: company.domain || '未公开',
    industry: company.industry || `${product.name}进口与批发`,
    imports: imports.length,
    value: Math.round(imports.reduce((sum, { sumOfUsd }) => sum + sumOfUsd, 0) / 10_000),
    date: imports[0]?.date ?? '-',
    goods: `${product.english}${product.hsCode && `，税号 ${product.hsCode}`}`,
    suppliers: suppliers.length,
    mainSupplier: mainSupplier.name,
    share: Math.round((mainSupplier.count * 100) / imports.length),
    contact: person ? `先联系 ${person.name}（${person.title}）` : '还没有公开的采购联系人，先用公司邮箱联系',
  });
}
