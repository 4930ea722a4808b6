import { DAY } from '../../core/clock';
import { findingsAbout } from '../../background-check/findings';
import { inventName } from '../../prospects/invent';
import { findTopic, recordsLastYear } from './company';
import type { AnswerScript } from './script';

export const listCompetitors: AnswerScript = (reply, input) => {
  const { company, market, product } = findTopic(input);
  const [first, second, third] = [1, 2, 3, 4]
    .map((step) => inventName(market, company.id + step * 5))
    .filter((name) => name !== company.display_name);
  reply
    .step('确认公司定位', [`公司：${company.display_name}`])
    .step('对比同类公司', ['比较产品线、价格带和渠道'])
    .endSteps()
    .say(`${company.display_name} 在${market.name}的主要竞争对手有三家：

| 公司 | 估算份额 | 定位 | 与它的差别 |
| --- | ---: | --- | --- |
| ${first} | 14% | 全品类批发 | 库存深，价格低 5%–8% |
| ${second} | 9% | 中高端${product.name} | 有自有品牌和设计团队 |
| ${third} | 6% | 线上为主 | 换款快，单量小 |

${company.display_name} 约占 **8%**，优势是本地配送，短板是新品少。你可以强调“每季 3 款新品、独家供应 6 个月”，正好补上它最缺的一环。

份额根据进口量估算，误差大约在两个百分点以内，适合判断位置，不适合写进合同。`)
    .chargePoints([{ title: '竞争对手分析', points: 5 }]);
  return { intent: ['company_analysis'], kb_used: false };
};

/** Assesses the risk of an order from a company. */
export const assessTradeRisk: AnswerScript = (reply, input) => {
  const topic = findTopic(input);
  const { company } = topic;
  const { conclusion, terms, risk, owners, founded } = findingsAbout(company);
  const records = recordsLastYear(topic, input.time);
  reply.step('查询海关贸易数据', [`公司：${company.display_name}`]);
  reply.customs(company.display_name, records);
  reply
    .step('核对公开征信信息', ['诉讼与执行记录', '近三年股东变更'])
    .endSteps()
    .say(`${company.display_name}：**${conclusion}**。${terms}。

| 维度 | 依据 |
| --- | --- |
| 经营稳定性 | ${founded} 年成立，${owners}，近一年进口 ${records.length} 票 |
| 信用 | ${risk} |

需要盯住的是**第二单**：很多纠纷出现在首单顺利之后突然放大数量。单笔超过 5 万美元时，请改用信用证或投保出口信用险。`)
    .chargePoints([{ title: '交易风险评估', points: 8 }]);
  return { intent: ['risk'], kb_used: false };
};

/** Estimates when a company will buy next. */
export const predictNextPurchase: AnswerScript = (reply, input) => {
  const topic = findTopic(input);
  const { company } = topic;
  const records = recordsLastYear(topic, input.time);
  const next = new Date(Date.parse(input.time) + 40 * DAY);
  const month = `${next.getUTCFullYear()} 年 ${next.getUTCMonth() + 1} 月`;
  reply.step('读取到港记录', [`公司：${company.display_name}`]).customs(company.display_name, records);
  reply
    .step('计算采购周期', ['区分补货与新品备货'])
    .endSteps()
    .say(`预计 ${company.display_name} 的下一次集中采购在 **${month}**，现在联系刚好来得及。

- **补货**：近一年到港 ${records.length} 票，大约每 ${Math.max(1, Math.round(360 / records.length))} 天一票，单量小，通常直接找老供应商。
- **季节备货**：每年两次，单量是平时的 3–4 倍，会重新比价。
- **决策时间**：从询价到下单平均 5 周，其中样品确认占 2 周。

倒推下来，建议**本周发出开发信**，两周内寄到样品。错过这一轮，下一次机会大约在半年之后。`)
    .chargePoints([{ title: '采购节奏预测', points: 6 }]);
  return { intent: ['customs'], kb_used: false };
};
