import { fill } from '../../outreach/texts/sentence';
import type { Market } from '../../prospects/markets';
import type { Product } from '../../trade/goods';
import { marketAndGoods } from './company';
import template from './handbook.md?raw';
import type { AnswerScript } from './script';

const handbookName = (market: Market, product: Product): string => `${market.name}${product.name}市场全书`;

/** A report of sixty sections of very different length, with headings inside quotes and an underlined title. */
export const handbook = (market: Market, product: Product): string =>
  fill(template, {
    name: handbookName(market, product),
    market: market.name,
    product: product.name,
    city: market.cities[0]!,
    port: market.port,
  });

export const writeHandbook: AnswerScript = (reply, input) => {
  const { market, product } = marketAndGoods(input);
  const key = `reports/${input.user_id}/handbook--${market.code}-${input.newId('report')}.md`;
  reply
    .step('收集市场数据', [`目标市场：${market.name}`])
    .endSteps()
    .report(key, handbookName(market, product), handbook(market, product))
    .say('全书已写好，共六十章，可以按目录查阅。')
    .chargePoints([{ title: '市场报告', points: 30 }]);
  return { intent: ['report'], kb_used: true };
};

/** A long report without headings, under a very long name. */
export const writePlainReport: AnswerScript = (reply, input) => {
  const name =
    '拜访记录整理：法兰克福照明展期间与二十三家批发商、四家连锁总部和两家工程公司的谈话要点以及后续安排';
  const lines = Array.from({ length: 14 }, (_, at) => `第 ${at + 1} 家：对交期满意，希望先看到认证文件。`);
  reply
    .endSteps()
    .report(`reports/${input.user_id}/visits-${input.newId('report')}.md`, name, lines.join('\n\n'))
    .say('记录已整理成一份报告，没有分章。');
  return { intent: ['report'] };
};
