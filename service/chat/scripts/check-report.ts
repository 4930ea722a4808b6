import { countryName } from '../../prospects/markets';
import type { Topic } from '../../prospects/topic';
import { recordsLastYear } from './company';

/** The report of a background check, dated `time`. */
export function checkReport(topic: Topic, time: string): string {
  const { company, market, product } = topic;
  const year = Number(time.slice(0, 4));
  const founded = 1984 + (company.id % 31);
  const imports = recordsLastYear(topic, time);
  const value = Math.round(imports.reduce((sum, { sumOfUsd }) => sum + sumOfUsd, 0) / 10_000);
  const city = company.location.split(',')[0];
  return `# ${company.display_name} 背景调查报告

> 结论：**可以合作，首单控制在 2 万美元以内。** 公司真实存在并持续进口，付款记录正常，但对单一供应商依赖较高，切换供应商时会比较谨慎。

## 一、公司概况

| 项目 | 内容 |
| --- | --- |
| 注册地 | ${countryName(company.country_code) || market.name} ${city} |
| 成立年份 | ${founded} 年 |
| 员工规模 | ${company.employees ? `${company.employees} 人` : '未公开'} |
| 主营业务 | ${company.industry || `${product.name}进口与批发`} |
| 官网 | ${company.domain || '未公开'} |

公司以批发为主，向当地零售店和小型连锁供货，近两年开始经营自有品牌。官网产品页保持更新，最近一次上新在 ${year} 年。

## 二、采购情况

- 近 12 个月从中国进口 **${imports.length} 票**，估算货值约 **${value} 万美元**。
- 到港集中在 3–4 月和 9–10 月，通常提前 10–12 周下单。
- 主要品类：${product.english}${product.hsCode && `，税号 ${product.hsCode}`}。
- 前两家供应商占比约 68%，今年新增了 1 家浙江工厂。

## 三、风险提示

1. **付款**：未发现公开诉讼或欠款记录，建议首单 30% 预付款。
2. **合规**：当地要求的认证文件需要随货提供，缺少时会整批退回。
3. **决策链**：采购由 ${company.key_contact[0]?.name ?? '采购部门'} 负责，超过 5 万美元需要总经理批准。

## 四、跟进建议

第一封邮件不要发整本目录，选 3 款与其在售产品互补的新品，附上交期和认证。若 5 个工作日没有回复，再用样品费可抵扣首单作为第二次联系的理由。
`;
}
