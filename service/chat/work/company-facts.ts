import { FINDINGS } from '../../background-check/findings';
import { DAY, fill } from '../../core';
import type { Operation } from '../../credit/operations';
import { inventCustoms, inventName } from '../../prospects/invent';
import type { ProspectCompany } from '../../prospects/records';
import { topicAbout, type Topic } from '../../prospects/topic';
import type { Reply } from '../answer/reply';
import report from './check-report.md?raw';
import conclusions from './conclusions.md?raw';
import type { AnswerScript, ScriptInput } from './script';

/** The company that a text is about. Work that needs one starts only if there is one. */
export const topicOf = ({ companies, trade }: ScriptInput): Topic =>
  topicAbout(companies[0]!, trade.goods[0]);

/** Number of imports in the last year; a default for companies that the user added without customs records. */
export const importsLastYear = ({ trade_presence: [trade] }: Pick<ProspectCompany, 'trade_presence'>) =>
  trade?.total ?? 12;
/** The customs records counted by `importsLastYear`. */
export function recordsLastYear({ company, market, goods }: Topic, time: string) {
  const count = importsLastYear(company);
  return inventCustoms({ company, market, goods, count, time, every: Math.min(11, 340 / count) });
}
/** Sorts by number of imports, since follow-up actions start with the first company. */
export const sortByImports = (companies: readonly ProspectCompany[]): ProspectCompany[] =>
  companies.toSorted((one, other) => importsLastYear(other) - importsLastYear(one));

const VERDICTS = {
  p1: '与你的产品匹配度高，值得优先跟进。',
  p2: '与你的产品相关，可以常规跟进。',
  p3: '目前需求不明显，先观察，有新的进口记录再联系。',
};
/** How well a company matches the user's goods. */
export const verdictOn = ({ priority }: Pick<ProspectCompany, 'priority'>): string =>
  VERDICTS[priority ?? 'p2'];

export const tableOf = (companies: readonly ProspectCompany[]): string =>
  [
    '| 公司 | 所在地 | 员工数 | 近一年进口 | 联系人 |',
    '| --- | --- | --- | --- | --- |',
    ...companies.map(
      (one) =>
        `| ${one.display_name} | ${one.location} | ${one.employees || '—'} | ${importsLastYear(one)} 票 | ${one.key_contact[0]?.name ?? '—'} |`,
    ),
  ].join('\n');

/** Suppliers with their number of records, the largest first. */
function suppliersIn(records: readonly { exporter: string }[]) {
  const names = records.map(({ exporter }) => exporter);
  return [...new Set(names)]
    .map((name) => ({ name, count: names.filter((one) => one === name).length }))
    .toSorted((one, other) => other.count - one.count);
}

/** What the texts say about a company at a time, and about its imports. */
export function factsAbout(topic: Topic, time: string) {
  const { company, market, goods } = topic;
  const imports = recordsLastYear(topic, time);
  const suppliers = suppliersIn(imports);
  const [mainSupplier = { name: '', count: 0 }] = suppliers;
  const quantities = imports.map(({ quantity }) => quantity);
  const [person] = company.key_contact;
  const [rival1 = '', rival2 = '', rival3 = ''] = [1, 2, 3, 4]
    .map((step) => inventName(market, company.id + step * 5))
    .filter((name) => name !== company.display_name);
  const next = new Date(Date.parse(time) + 40 * DAY);
  return {
    ...FINDINGS,
    name: company.display_name,
    country: market.name,
    city: company.location.split(',')[0]!,
    employees: company.employees ? `${company.employees} 人` : '未公开',
    domain: company.domain || '未公开',
    industry: company.industry || `${goods.name}进口与批发`,
    product: goods.name,
    verdict: verdictOn(company),
    imports: imports.length,
    interval: Math.max(1, Math.round(360 / imports.length)),
    least: Math.min(...quantities),
    most: Math.max(...quantities),
    port: market.port,
    nextMonth: `${next.getUTCFullYear()} 年 ${next.getUTCMonth() + 1} 月`,
    value: Math.round(imports.reduce((sum, { sumOfUsd }) => sum + sumOfUsd, 0) / 10_000),
    date: imports[0]?.date ?? '-',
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
    new RegExp(`## ${title}\n\n(?:((?:- .+\n)+)\n)?([^]+?)(?=\n\n## |\n$)`).exec(conclusions) ?? [];
  for (const [, step = '', progress = ''] of fill(steps, values).matchAll(/^- (.+?)：(.+)$/gm))
    reply.step(step, progress.split('；'));
  return reply.endSteps().say(`${fill(text, values)}\n\n这些数据由本地演示虚构，请不要据此做决定。`);
}

/** A script that charges for a text about one company, and shows the company or its customs records. */
export const textAbout =
  (title: Operation, points: number, intent: string, shown?: 'company' | 'records'): AnswerScript =>
  (reply, input) => {
    const topic = topicOf(input);
    const { company } = topic;
    reply.step('确认公司', [`公司：${company.display_name}`]);
    if (shown === 'company') reply.company(company);
    if (shown === 'records') reply.customs(company.display_name, recordsLastYear(topic, input.time));
    conclude(reply, title, factsAbout(topic, input.time)).chargePoints([{ title, points }]);
    return { intent: [intent], kb_used: shown === 'company' };
  };
