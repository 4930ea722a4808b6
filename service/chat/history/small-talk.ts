import { MARKETS, type Market } from '../../prospects/markets';
import type { Exchange } from './exchange';

const GOODS = ['灯具', '五金', '宠物', '厨具', '园艺', '家居', '玩具'];

type Template = (market: Market, goods: string, number: number) => [ask: string, say: string];

const TEMPLATES: Template[] = [
  ({ name }, goods) => [
    `${name}客户嫌${goods}太贵怎么回？`,
    `先别降价，问一句：“您是在和哪一款比较？”${name}买家说贵，多半是把不同配置放在了一起。弄清楚之后，再给出两个方案：原配置原价，或简化包装后便宜 4%。`,
  ],
  ({ name, port }, _goods, number) => [
    `发到${name}大概要多久？`,
    `海运到 ${port} 约 **${24 + (number % 14)} 天**，加上订舱和清关，按 ${32 + (number % 14)} 天报给客户更稳妥。旺季前两周舱位紧张，请提前订舱。`,
  ],
  ({ name }, goods) => [
    `${name}做${goods}要什么证书？`,
    `常见的是三份：

1. 产品安全检测报告
2. 材料合规声明
3. 当地语言的说明书

${name}的大型连锁还会要求验厂报告。证书名称和型号必须与装箱单一致，很多退货就出在这里。`,
  ],
  ({ people }) => [
    `${people[0]} 一周没回我邮件了`,
    `可以再跟一次，但不要写“just following up”。换一个新的理由：补一张实拍图，或告诉对方样品已经留好、保留到周五。第三次仍没有回复，就隔一个月再联系。`,
  ],
  ({ name, cities }, goods) => [
    `${name}哪个城市${goods}客户最多？`,
    `集中在 **${cities[0]}** 和 **${cities[1]}**。前者批发商多，单量大；后者零售商多，更看重包装和条码。第一次开发建议从 ${cities[0]} 开始。`,
  ],
  ({ name }, goods, number) => [
    `给${name}报${goods}，利润留多少合适？`,
    `| 客户类型 | 建议毛利 | 可让步空间 |
| --- | ---: | ---: |
| 批发商 | ${14 + (number % 5)}% | 3% |
| 连锁零售 | ${18 + (number % 5)}% | 5% |
| 线上卖家 | ${24 + (number % 5)}% | 2% |

报价时先留出让步空间，不要第一封邮件就给底价。`,
  ],
  ({ people, name }) => [
    `明天和${name}的 ${people[1]} 开会，准备什么？`,
    `准备三样东西就够了：对方在售产品的两张截图、你能补上的那一款、一个明确的交期。开场先问对方今年最缺货的是什么，剩下的时间让对方说。`,
  ],
  ({ name }) => [
    `${name}客户要免费样品，给吗？`,
    `样品可以免费，运费请对方承担，并写明**首单抵扣**。愿意付运费的客户，成交率通常高出一倍以上。`,
  ],
  ({ name }, goods) => [
    `${name}的${goods}旺季是什么时候？`,
    `到店旺季前 10–12 周是下单期。现在就可以发新品预告，只放三款，并注明样品截止日期。等客户主动来问时，通常已经有两三家供应商在谈了。`,
  ],
  ({ people }, goods) => [
    `${people[2]} 想做${goods}独家代理`,
    `先不要答应整个国家。给一个**有条件的试用期**：六个月、指定三款、最低采购量写进协议。达到目标再谈独家，没达到就自动失效。`,
  ],
  ({ name, form }) => [
    `怎么判断${name}公司是不是真的？`,
    `看四点：公司名是否带有 ${form} 这类法定后缀、官网地址能否在地图上找到、邮箱域名与官网是否一致、近一年有没有到港记录。四点里有两点对不上，就先做背景调查。`,
  ],
  (_market, goods, number) => [
    `${goods}最小起订量定多少？`,
    `首单定 ${200 + (number % 4) * 100} 件比较合适。低于这个数量，不要直接拒绝，可以加收一笔开机费。很多大客户的第一单都很小，他们是在测试你的响应速度。`,
  ],
];

/** Short advice on daily questions, varied by topic, market and goods. */
export const smallTalk = (count: number): Exchange[] =>
  Array.from({ length: count }, (_, index) => {
    const market = MARKETS[(index * 5 + Math.floor(index / TEMPLATES.length)) % MARKETS.length] as Market;
    const goods = GOODS[index % GOODS.length] ?? '';
    const [ask, say] = (TEMPLATES[(index * 7) % TEMPLATES.length] as Template)(market, goods, index);
    return { ask, say };
  });
