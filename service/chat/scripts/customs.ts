import { inventCustoms } from '../../prospects/invent';
import { findTopic, recordsLastYear, suppliersIn } from './company';
import type { AnswerScript } from './script';

/** Number of records in two years, sent if the user asks for all. */
const ALL_RECORDS = 500;

/** Sends a company's customs records in several rounds and summarises them. */
export const customsRecords: AnswerScript = (reply, input) => {
  const topic = findTopic(input);
  const { company, market } = topic;
  const isAll = /全部|500|所有/.test(input.text);
  const months = isAll ? 24 : 12;
  const records = isAll
    ? inventCustoms({ ...topic, count: ALL_RECORDS, time: input.time, every: 720 / ALL_RECORDS })
    : recordsLastYear(topic, input.time);
  reply.step('查询海关数据', [`公司：${company.display_name}`, `时间范围：近 ${months} 个月`]);
  const perRound = Math.ceil(records.length / 3);
  for (let from = 0; from < records.length; from += perRound)
    reply.customs(company.display_name, records.slice(from, from + perRound));
  const value = records.reduce((sum, { sumOfUsd }) => sum + sumOfUsd, 0);
  const quantities = records.map(({ quantity }) => quantity);
  const suppliers = suppliersIn(records);
  reply.step('汇总供应商与品类', ['合并相同提单', `识别出 ${suppliers.length} 家供应商`]).endSteps()
    .say(`近 ${months} 个月共查到 **${records.length} 票**进口记录，合计约 **${(value / 10_000).toFixed(1)} 万美元**，明细在右侧面板。

### 供应商

${suppliers.map(({ name, count }, index) => `${index + 1}. ${name}（${count} 票）`).join('\n')}

### 可以看出的规律

- 平均每 **${Math.max(1, Math.round((months * 30) / records.length))} 天**有一票到港，主要走 ${market.port} 港，海运为主。
- 单票数量在 ${Math.min(...quantities).toLocaleString('en-US')}–${Math.max(...quantities).toLocaleString('en-US')} 件之间。
- ${suppliers.length > 1 ? `货来自 ${suppliers.length} 家供应商，不只靠一家，**可以争取成为下一家**。` : '目前只有一家供应商，可以先争取做备选。'}

联系时可以直接提到交期：对方旺季前 10–12 周下单，你的报价最好在那之前送到。`);
  reply.chargePoints([{ title: '海关数据', points: input.hasRecords?.(company.display_name) ? 0 : 6 }]);
  return { intent: ['customs'], kb_used: false };
};
