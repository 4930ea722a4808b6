import { fill } from '../../outreach/texts/sentence';
import { inventName } from '../../prospects/invent';
import type { Market } from '../../prospects/markets';
import type { Product } from '../../trade/goods';
import { countryOf, isInEuropeanUnion } from '../knowledge/countries';
import { marketAndGoods } from './company';
import { conclude } from './company-work';
import handbookText from './handbook.md?raw';
import marketReport from './market-report.md?raw';
import type { AnswerScript } from './script';

function valuesFor(market: Market, product: Product, time: string) {
  const year = Number(time.slice(0, 4));
  const size = 6 + ((market.dial.length * 3 + (product.hsCode || '000000').charCodeAt(3)) % 17);
  return {
    name: `${market.name}${product.name}市场分析`,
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
  };
}

/** Writes a market report and summarises it in the chat. */
export const writeReport: AnswerScript = (reply, input) => {
  const { market, product } = marketAndGoods(input);
  const values = valuesFor(market, product, input.time);
  const key = `reports/${input.user_id}/market--${market.code}-${input.newId('report')}.md`;
  reply
    .step('收集市场数据', [`目标市场：${market.name}`, '读取近三年进口统计'])
    .step('撰写报告', ['正在写市场规模', '正在写渠道结构'])
    .report(key, values.name, fill(marketReport, values));
  conclude(reply, '市场报告', values).chargePoints([{ title: '市场报告', points: 12 }]);
  return { intent: ['report'], kb_used: true };
};

/** A report of sixty sections of very different length, with headings inside quotes and an underlined title. */
export function handbook({ name, cities, port }: Market, { name: product }: Product) {
  const title = `${name}${product}市场全书`;
  return { title, text: fill(handbookText, { name: title, market: name, product, city: cities[0]!, port }) };
}

export const writeHandbook: AnswerScript = (reply, input) => {
  const { market, product } = marketAndGoods(input);
  const { title, text } = handbook(market, product);
  reply
    .step('收集市场数据', [`目标市场：${market.name}`])
    .endSteps()
    .report(`reports/${input.user_id}/handbook--${market.code}-${input.newId('report')}.md`, title, text)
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
