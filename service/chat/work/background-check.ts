import { CHECK_PRICE } from '../../background-check/quota';
import { summaryOfYear } from '../../prospects/invent';
import type { ProspectCompany } from '../../prospects/records';
import type { Topic } from '../../prospects/topic';
import type { AnswerResult, Reply } from '../answer/reply';
import { checkReport, conclude, factsAbout, recordsLastYear, topicOf } from './company-facts';
import type { AnsweredInput, AnswerScript, ScriptInput, Work } from './script';

/** The check itself: customs records, the report, and a summary. Returns the company as checked. */
export function writeCheck(
  reply: Reply,
  topic: Topic,
  { key, time }: { key: string; time: string },
): AnswerResult & { companies: ProspectCompany[] } {
  const { company } = topic;
  const records = recordsLastYear(topic, time);
  reply
    .step('查询工商与信用信息', ['正在读取注册资料', '检查诉讼与失信记录'])
    .customs(company.display_name, records)
    .step('撰写背调报告', ['正在整理结论与建议'])
    .report(key, `${company.display_name} 背景调查报告`, checkReport(topic, time));
  conclude(reply, '公司背景调查', factsAbout(topic, time));
  const checked = {
    ...company,
    has_background_check: true,
    trade_presence: company.trade_presence.length
      ? company.trade_presence
      : [summaryOfYear(records.length, time)],
  };
  return { intent: ['company_background_check'], kb_used: false, companies: [checked] };
}

/** Runs the check and charges for it. */
function runCheck(reply: Reply, input: ScriptInput): AnswerResult {
  const topic = topicOf(input);
  const key = `reports/${input.user_id}/check--${topic.company.id}.md`;
  const result = writeCheck(reply, topic, { key, time: input.time });
  const others = input.quotes.length ? input.companies.slice(1) : [];
  if (others.length)
    reply.say(`

一次只查一家。${others.map(({ display_name }) => display_name).join('、')} 还没有查，可以到「客户背调」里一起提交。`);
  const isFree = input.freeChecks > 0;
  reply.chargePoints([{ title: '公司背景调查', points: isFree ? 0 : CHECK_PRICE }], {
    freeChecks: Number(isFree),
    items: 1,
  });
  return result;
}

function decline(reply: Reply, input: ScriptInput): AnswerResult {
  const { company } = topicOf(input);
  reply.endSteps().say(`好的，这次先不对 ${company.display_name} 做背景调查，没有消耗小鱼干。`);
  return {};
}

/** Identifies the company, then asks for approval before points are spent. */
export const check: Work = {
  label: '做背景调查',
  example: '对 Nordwind Handels GmbH 做背景调查',
  words: /背调|背景调查|资信/,
  needs: 'company',
  script(reply, input) {
    const { company } = topicOf(input);
    reply.step('确认公司主体', [`公司：${company.display_name}`, '比对官网与工商登记']);
    const { checks: remembered } = input.rememberedChoices;
    const canPay = input.freeChecks > 0 || CHECK_PRICE <= (input.points ?? Infinity);
    if (remembered === 'approve' && canPay) return runCheck(reply, input);
    if (remembered === 'reject') return decline(reply, input);
    reply.askInSteps('等待确认', {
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
  },
};

export const afterCheckApproval: AnswerScript<AnsweredInput> = (reply, input) =>
  input.answer.type === 'selection' && Number(input.answer.value) === 0
    ? runCheck(reply, input)
    : decline(reply, input);
