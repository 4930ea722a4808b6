import { fill } from '../../outreach/texts/sentence';
import { inventName } from '../../prospects/invent';
import type { Market } from '../../prospects/markets';
import type { Product } from '../../trade/goods';
import { countryOf, isInEuropeanUnion } from '../knowledge/countries';
import { marketAndGoods } from './company';
import template from './market-report.md?raw';
import type { AnswerScript } from './script';

export const reportName = (market: Market, product: Product): string =>
  `${market.name}${product.name}市场分析`;

function marketReport(market: Market, product: Product, time: string): string {
  const year = Number(time.slice(0, 4));
  const size = 6 + ((market.dial.length * 3 + (product.hsCode || '000000').charCodeAt(3)) % 17);
  return fill(template, {
    name: reportName(market, product),
    market: market.name,
    port: market.port,
    product: product.name,
    size,
    before: size - 1,
    year1: year - 1,
    year2: year - 2,
    year3: year - 3,
    buyers: [0, 1, 2].map((number) => `- ${inventName(market, number)}`).join('\n'),
    duty:
      market.code === 'US'
        ? '美国查 HTS，再加上附加关税'
        : isInEuropeanUnion(market)
          ? '欧盟查 TARIC'
          : `${market.name}请买家的报关行给出准数`,
    papers: countryOf(market).papers,
    goods: product.hsCode ? `税号 ${product.hsCode} 的货物` : product.name,
    cities: market.cities.slice(0, 2).join(' 和 '),
  });
}

/** Three key points, which vary by market. */
function keyPointsOf({ code, cities, port }: Market): string {
  const points = [
    '**需求在升级**：低价款增长放缓，带认证的中端款每年增长约 9%。',
    `**批发商是入口**：${cities[0]} 和 ${cities[1]} 的中型批发商决策快，适合作为第一批客户。`,
    '**时间比价格关键**：旺季前 12 周要完成打样，错过就要等下一季。',
    `**物流要提前订**：${port} 港旺季拥堵，交期请多留 10 天。`,
    '**包装会被抽查**：回收标识和当地语言说明书，缺一项就会整批退回。',
  ];
  const first = code.charCodeAt(0) % points.length;
  return [0, 1, 2].map((step) => `${step + 1}. ${points[(first + step) % points.length]}`).join('\n');
}

/** Writes a market report and summarises it in the chat. */
export const writeReport: AnswerScript = (reply, input) => {
  const { market, product } = marketAndGoods(input);
  const name = reportName(market, product);
  reply
    .step('收集市场数据', [`目标市场：${market.name}`, '读取近三年进口统计'])
    .step('撰写报告', ['正在写市场规模', '正在写渠道结构'])
    .endSteps()
    .report(
      `reports/${input.user_id}/market--${market.code}-${input.newId('report')}.md`,
      name,
      marketReport(market, product, input.time),
    )
    .say(`《${name}》已写好，三个要点先说给你：

${keyPointsOf(market)}

如果你愿意，我可以接着找${market.name}经营${product.name}的批发商，把报告里的建议变成一份客户名单。`)
    .chargePoints([{ title: '市场报告', points: 12 }]);
  return { intent: ['report'], kb_used: true };
};
