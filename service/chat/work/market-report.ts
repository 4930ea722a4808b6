import { fill } from '../../core';
import { inventName } from '../../prospects/invent';
import { findMarkets, marketOfCountry, MARKETS } from '../../prospects/markets';
import { conclude } from './company-facts';
import reportText from './market-report.md?raw';
import type { AnswerScript, ScriptInput, Work } from './script';

/** What the texts about a market name: the country in the request, else that of the chat's companies. */
export function marketValues({ text, trade, companies: [company], time }: ScriptInput) {
  const market =
    findMarkets(text)[0] ??
    (company ? marketOfCountry(company.country_code) : (trade.markets[0] ?? MARKETS[0]!));
  const goods = trade.goods.find(({ name }) => text.includes(name)) ?? trade.goods[0];
  const year = Number(time.slice(0, 4));
  const size = 6 + ((market.dial.length * 3) % 17);
  return {
    code: market.code,
    name: `${market.name}${goods.name}市场分析`,
    market: market.name,
    port: market.port,
    product: goods.name,
    size,
    before: size - 1,
    year1: year - 1,
    year2: year - 2,
    year3: year - 3,
    buyers: [0, 1, 2].map((number) => `- ${inventName(market, number)}`).join('\n'),
    city: market.cities[0]!,
    cities: market.cities.slice(0, 2).join(' 和 '),
  };
}

/** Writes a market report and summarises it in the chat. */
export const marketReport: Work = {
  label: '写市场报告',
  example: '写一份波兰市场报告',
  words: /市场.*(?:报告|分析)/,
  usesTrade: true,
  describe(input) {
    const { market, product } = marketValues(input);
    return { subject: `写${market}${product}市场报告`, action: '写市场报告' };
  },
  script(reply, input) {
    const values = marketValues(input);
    const key = `reports/${input.user_id}/market--${values.code}-${input.newId('report')}.md`;
    reply
      .step('收集市场数据', [`目标市场：${values.market}`, '读取近三年进口统计'])
      .step('撰写报告', ['正在写市场规模', '正在写渠道结构'])
      .report(key, values.name, fill(reportText, values));
    conclude(reply, '市场报告', values).chargePoints([{ title: '市场报告', points: 12 }]);
    return { intent: ['report'], kb_used: true };
  },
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
