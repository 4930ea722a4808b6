import { inventCustoms } from '../../prospects/invent';
import { findTopic } from './company';
import type { AnswerScript } from './script';

/** Sends a company's customs records in several rounds and summarises them. */
export const customsRecords: AnswerScript = (reply, input) => {
  const { company, market, product } = findTopic(input);
  const rounds = /全部|500|所有/.test(input.text) ? [100, 200, 200] : [10, 15, 6];
  const total = rounds.reduce((sum, size) => sum + size, 0);
  reply.step('查询海关数据', [`公司：${company.display_name}`, '时间范围：近 24 个月']);
  let from = 0;
  const all = [];
  for (const count of rounds) {
    const records = inventCustoms({ company, market, product, count, from, time: input.time });
    reply.customs(company.display_name, records);
    all.push(...records);
    from += count;
  }
  const value = all.reduce((sum, { sumOfUsd }) => sum + sumOfUsd, 0);
  const suppliers = [...new Set(all.map(({ exporter }) => exporter))];
  reply.step('汇总供应商与品类', ['合并相同提单', `识别出 ${suppliers.length} 家供应商`]).endSteps()
    .say(`共查到 **${total} 票**进口记录，合计约 **${(value / 10_000).toFixed(1)} 万美元**，明细在右侧面板。

### 供应商

${suppliers.map((name, index) => `${index + 1}. ${name}${index ? '' : '（合作最久，占比最高）'}`).join('\n')}

### 可以看出的规律

- 平均每 **11 天**有一票到港，主要走 ${market.port} 港，海运为主。
- 单票数量在 400–5,600 件之间，说明既补货也做新品测试。
- 最近三个月出现了新的供应商，**现在正是切入的时机**。

联系时可以直接提到交期：对方旺季前 10–12 周下单，你的报价最好在那之前送到。`);
  reply.chargePoints([{ title: '海关数据', points: 6 }]);
  return { intent: ['customs'], kb_used: false };
};
