import { CHECK_PRICE } from '../../background-check/quota';
import type { Topic } from '../../prospects/topic';
import type { AnswerResult, Reply } from '../answer/reply';
import { checkReport } from './check-report';
import { findTopic, recordsLastYear, importsLastYear } from './company';
import type { AnsweredInput, ScriptInput, AnswerScript } from './script';

/** Identifies the company, then asks for approval before points are spent. */
export const backgroundCheck: AnswerScript = (reply, input) => {
  const { company } = findTopic(input);
  reply.step('确认公司主体', [`正在核对 ${company.display_name}`, '比对官网与工商登记']);
  if (input.rememberedChoices.checks === 'approve') return runPaidCheck(reply, input);
  if (input.rememberedChoices.checks === 'reject') return declineCheck(reply, input);
  reply.note('等待确认\n<interrupt index=0 />\n').ask({
    approval_scope: 'paid_tools_batch',
    approval_id: `ap-${input.newId('approval')}`,
    message: `将对 ${company.display_name} 进行背景调查，最多消耗 ${CHECK_PRICE} 小鱼干，是否继续？`,
    free_remaining: input.freeChecks,
    point_price: CHECK_PRICE,
    charge_details: [{ label: 'company_background_check', max_points: CHECK_PRICE }],
    allow_remember_today: true,
    options: [
      { label: '继续背调', value: 0, credit: CHECK_PRICE },
      { label: '暂不需要', value: 1, credit: 0 },
    ],
  });
  return {};
};

/** The check itself: customs records, the report, and a summary. */
export function writeCheck(
  reply: Reply,
  topic: Topic,
  { key, time }: { key: string; time: string },
): AnswerResult {
  const { company, product } = topic;
  reply.step('查询工商与信用信息', ['正在读取注册资料', '检查诉讼与失信记录']);
  reply.customs(company.display_name, recordsLastYear(topic, time));
  reply
    .step('分析采购规律', ['按月份汇总到港记录'], `近一年共 **${importsLastYear(company)} 票**到港记录。`)
    .step('撰写背调报告', ['正在整理结论与建议']);
  reply.report(key, `${company.display_name} 背景调查报告`, checkReport(topic, time));
  reply.endSteps().say(`${company.display_name} 的背景调查已完成，结论是**可以合作，建议从小单开始**。

- **真实性**：注册信息、官网和进口记录三方一致。
- **采购力**：近一年从中国进口 ${importsLastYear(company)} 票${product.name}类货物，频率稳定。
- **风险**：没有发现诉讼或欠款；前两家供应商占比偏高，切换意愿需要试探。

首单建议控制在 2 万美元以内，30% 预付款。完整的采购规律、决策链和跟进建议都在报告里。`);
  return { intent: ['company_background_check'], kb_used: false };
}

/** Runs the check and charges for it. */
function runPaidCheck(reply: Reply, input: ScriptInput): AnswerResult {
  const topic = findTopic(input);
  const { company } = topic;
  const key = `reports/${input.user_id}/check--${company.id}.md`;
  const result = writeCheck(reply, topic, { key, time: input.time });
  const others = input.quotes.length ? input.companies.filter(({ id }) => id !== company.id) : [];
  if (others.length)
    reply.say(`

一次只查一家。${others.map(({ display_name }) => display_name).join('、')} 还没有查，可以到「客户背调」里一起提交。`);
  const isFree = input.freeChecks > 0;
  reply.chargePoints([{ title: '公司背景调查', points: isFree ? 0 : CHECK_PRICE }], {
    freeChecks: Number(isFree),
    items: 1,
  });
  return { ...result, companies: [{ ...company, has_background_check: true }] };
}

function declineCheck(reply: Reply, input: ScriptInput): AnswerResult {
  const { company } = findTopic(input);
  reply.endSteps().say(`好的，这次先不对 ${company.display_name} 做背景调查，没有消耗小鱼干。

在正式报价之前，你可以先自己看三点：官网是否有实体地址和固定电话、邮箱域名与官网是否一致、对方能不能说清楚目标数量和到货时间。需要时随时告诉我继续。`);
  return {};
}

export const afterCheckApproval: AnswerScript<AnsweredInput> = (reply, input) =>
  input.texts.length && Number(input.answer.value) === 0
    ? runPaidCheck(reply, input)
    : declineCheck(reply, input);
