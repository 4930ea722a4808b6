import { findingsAbout } from '../../background-check/findings';
import { DAY } from '../../core';
import type { Operation } from '../../credit/operations';
import { fill } from '../../outreach/texts/sentence';
import { inventCustoms, inventName } from '../../prospects/invent';
import { countryName } from '../../prospects/markets';
import type { Topic } from '../../prospects/topic';
import type { Reply } from '../answer/reply';
import { strengthsText } from '../../trade/sentences';
import report from './check-report.md?raw';
import { findTopic, recordsLastYear, suppliersIn, verdictOn } from './company';
import answers from './conclusions.md?raw';
import type { AnswerScript } from './script';

/** What the texts say about a company at a time, and about its imports. */
export function factsAbout(topic: Topic, time: string, months = 12, imports = recordsLastYear(topic, time)) {
  const { company, market, product } = topic;
  const suppliers = suppliersIn(imports);
  const [mainSupplier = { name: '', count: 0 }] = suppliers;
  const quantities = imports.map(({ quantity }) => quantity);
  const [person] = company.key_contact;
  const [rival1 = '', rival2 = '', rival3 = ''] = [1, 2, 3, 4]
    .map((step) => inventName(market, company.id + step * 5))
    .filter((name) => name !== company.display_name);
  const next = new Date(Date.parse(time) + 40 * DAY);
  return {
    ...findingsAbout(company),
    name: company.display_name,
    country: countryName(company.country_code) || market.name,
    city: company.location.split(',')[0]!,
    employees: company.employees ? `${company.employees} 人` : '未公开',
    domain: company.domain || '未公开',
    industry: company.industry || `${product.name}进口与批发`,
    product: product.name,
    verdict: verdictOn(company),
    imports: imports.length,
    months,
    interval: Math.max(1, Math.round((months * 30) / imports.length)),
    least: Math.min(...quantities),
    most: Math.max(...quantities),
    port: market.port,
    nextMonth: `${next.getUTCFullYear()} 年 ${next.getUTCMonth() + 1} 月`,
    value: Math.round(imports.reduce((sum, { sumOfUsd }) => sum + sumOfUsd, 0) / 10_000),
    date: imports[0]?.date ?? '-',
    goods: `${product.english}${product.hsCode && `，税号 ${product.hsCode}`}`,
    suppliers: suppliers.length,
    mainSupplier: mainSupplier.name,
    lastSupplier: imports[0]?.exporter ?? '-',
    supplierList: suppliers.map(({ name, count }, at) => `${at + 1}. ${name}（${count} 票）`).join('\n'),
    share: Math.round((mainSupplier.count * 100) / imports.length),
    contact: person ? `先联系 ${person.name}（${person.title}）` : '还没有公开的采购联系人，先用公司邮箱联系',
    rival1,
    rival2,
    rival3,
  };
}

/** The report of a background check, dated `time`. */
export const checkReport = (topic: Topic, time: string): string => fill(report, factsAbout(topic, time));

/** Ends an answer with the steps and the text that `conclusions.md` has for it. */
export function conclude(reply: Reply, title: Operation, values: Record<string, string | number>): Reply {
  const [, steps = '', text = ''] =
    new RegExp(`## ${title}\n\n(?:((?:- .+\n)+)\n)?([^]+?)(?=\n\n## |\n$)`).exec(answers) ?? [];
  for (const [, step = '', progress = ''] of fill(steps, values).matchAll(/^- (.+?)：(.+)$/gm))
    reply.step(step, progress.split('；'));
  return reply.endSteps().say(fill(text, values));
}

/** Charges for a text about one company, and shows the company or its customs records. */
const answerAbout =
  (title: Operation, points: number, intent: string, shown?: 'company' | 'records'): AnswerScript =>
  (reply, input) => {
    const topic = findTopic(input);
    const { company } = topic;
    reply.step('确认公司', [`公司：${company.display_name}`]);
    if (shown === 'company') reply.company(company);
    if (shown === 'records') reply.customs(company.display_name, recordsLastYear(topic, input.time));
    const values = { ...factsAbout(topic, input.time), strengths: strengthsText(input.trade) };
    conclude(reply, title, values).chargePoints([{ title, points }]);
    return { intent: [intent], kb_used: shown === 'company' };
  };

export const analyseCompany = answerAbout('公司分析', 5, 'company_analysis', 'company');
export const listCompetitors = answerAbout('竞争对手分析', 5, 'company_analysis');
export const assessTradeRisk = answerAbout('交易风险评估', 8, 'risk', 'records');
/** Estimates when a company will buy next. */
export const predictNextPurchase = answerAbout('采购节奏预测', 6, 'customs', 'records');

/** Number of records in two years, sent if the user asks for all. */
const ALL_RECORDS = 500;
/** Sends a company's customs records in several rounds and summarises them. */
export const customsRecords: AnswerScript = (reply, input) => {
  const topic = findTopic(input);
  const { text, time } = input;
  const name = topic.company.display_name;
  const [months, records] = /全部|500|所有/.test(text)
    ? [24, inventCustoms({ ...topic, count: ALL_RECORDS, time, every: 720 / ALL_RECORDS })]
    : [12, recordsLastYear(topic, time)];
  reply.step('查询海关数据', [`公司：${name}`, `时间范围：近 ${months} 个月`]);
  const perRound = Math.ceil(records.length / 3);
  for (let from = 0; from < records.length; from += perRound)
    reply.customs(name, records.slice(from, from + perRound));
  conclude(reply, '海关数据', factsAbout(topic, time, months, records)).chargePoints([
    { title: '海关数据', points: input.hasRecords?.(name) ? 0 : 6 },
  ]);
  return { intent: ['customs'], kb_used: false };
};
