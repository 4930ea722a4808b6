import { inventName } from '../../prospects/invent';
import type { Market } from '../../prospects/markets';
import type { Product } from '../../trade/goods';
import { countryOf, isInEuropeanUnion } from '../knowledge/countries';
import { marketAndGoods } from './company';
import type { AnswerScript } from './script';

export const reportName = (market: Market, product: Product): string =>
  `${market.name}${product.name}市场分析`;

function marketReport(market: Market, product: Product, time: string): string {
  const year = Number(time.slice(0, 4));
  const size = 6 + ((market.dial.length * 3 + (product.hsCode || '000000').charCodeAt(3)) % 17);
  return `# ${reportName(market, product)}

## 摘要

${market.name}每年进口${product.name}约 **${size}.4 亿美元**，其中四成以上来自中国。需求正从低价走量转向认证齐全、交期稳定的中端产品，适合有小批量定制能力的工厂进入。

## 市场规模

| 年份 | 进口额（亿美元） | 中国占比 |
| --- | ---: | ---: |
| ${year - 3} | ${size - 1}.1 | 39% |
| ${year - 2} | ${size - 1}.8 | 41% |
| ${year - 1} | ${size}.4 | 43% |

## 渠道结构

1. **批发商**：约占 45%，看重库存深度和价格，单票数量大。
2. **连锁零售**：约占 30%，要求验厂和条码管理，账期 60 天。
3. **工程项目**：约占 15%，看重认证与质保，决策周期 3–6 个月。
4. **线上卖家**：约占 10%，起订量小，换款快。

## 主要买家

${[0, 1, 2].map((number) => `- ${inventName(market, number)}`).join('\n')}

## 关税

税率按 HS 编码的完整位数查，${market.code === 'US' ? '美国查 HTS，再加上附加关税' : isInEuropeanUnion(market) ? '欧盟查 TARIC' : `${market.name}请买家的报关行给出准数`}。报价前先让买家确认编码，再算到岸价。

## 准入要求

- ${countryOf(market).papers}。
- 产品需要随附当地语言的说明书和安全标签。
- ${product.hsCode ? `税号 ${product.hsCode} 的货物` : product.name}在 ${market.port} 港清关通常需要 2–4 个工作日。
- 包装上的回收标识近两年抽查变多，建议提前确认印刷稿。

## 进入建议

先从 ${market.cities[0]} 和 ${market.cities[1]} 的中型批发商入手，用 3–5 款主推产品建立首单，再凭销售数据去谈连锁渠道。旺季前 12 周完成打样，是决定当年能否进店的关键时间点。
`;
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
