import { findingsAbout } from '../../background-check/findings';
import { countryName } from '../../prospects/markets';
import type { Topic } from '../../prospects/topic';
import { recordsLastYear, suppliersIn } from './company';

/** The report of a background check, dated `time`. */
export function checkReport(topic: Topic, time: string): string {
  const { company, market, product } = topic;
  const { conclusion, terms, risk, founded, owners, channels, ownBrand, clue } = findingsAbout(company);
  const imports = recordsLastYear(topic, time);
  const value = Math.round(imports.reduce((sum, { sumOfUsd }) => sum + sumOfUsd, 0) / 10_000);
  const suppliers = suppliersIn(imports);
  const [mainSupplier = { name: '', count: 0 }] = suppliers;
  const [person] = company.key_contact;
  return `# ${company.display_name} 背景调查报告

> 结论：**${conclusion}。** ${terms}。

## 一、企业概况

| 项目 | 内容 |
| --- | --- |
| 总部 | ${countryName(company.country_code) || market.name} ${company.location.split(',')[0]} |
| 成立年份 | ${founded} 年 |
| 员工规模 | ${company.employees ? `${company.employees} 人` : '未公开'} |
| 股东 | ${owners} |
| 官网 | ${company.domain || '未公开'} |

## 二、业务方向

- 主营：${company.industry || `${product.name}进口与批发`}
- 渠道：${channels}
- 品牌：${ownBrand}

## 三、采购线索

- 近 12 个月从中国进口 **${imports.length} 票**，估算货值约 **${value} 万美元**。
- 最近一票在 ${imports[0]?.date ?? '-'} 到港，主要品类是 ${product.english}${product.hsCode && `，税号 ${product.hsCode}`}。
- 供应商共 ${suppliers.length} 家，其中 ${mainSupplier.name} 占 ${Math.round((mainSupplier.count * 100) / imports.length)}%。
- ${clue}。

## 四、风险信息

${risk}。

**建议**：${terms}。

## 五、跟进建议

${person ? `先联系 ${person.name}（${person.title}）` : '还没有公开的采购联系人，先用公司邮箱联系'}，从对方在售的品类里选 3 款互补的新品，附上交期和认证，不要发整本目录。
`;
}
