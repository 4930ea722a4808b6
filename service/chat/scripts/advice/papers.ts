import { certificatesText } from '../../../trade/sentences';
import type { Market } from '../../../prospects/markets';
import { countryOf, isInEuropeanUnion } from './countries';
import type { Question, Answers } from './topic';

/** Tests that buyers in the European Union and in the United States ask for, by the kind of goods. */
const TESTS: [goods: RegExp, europe: string, america: string][] = [
  [/儿童|婴儿|玩具|童装|积木|奶瓶/, 'CE 标志和 EN 71', 'CPSIA，玩具还有 ASTM F963'],
  [/餐具|厨具|杯|碗|盘|锅|壶|筷|勺|砧板|菜板|餐盒/, '食品接触 1935/2004', 'FDA 食品接触'],
  [
    /灯|电|LED|照明|智能|自动|充电|喂食器|饮水机|耳机|音箱|太阳能/i,
    'CE（安全与电磁兼容）和 RoHS',
    'UL 或 ETL，以及 FCC',
  ],
  [/毯/, 'REACH 有害物质', '防火测试（16 CFR 1630）和成分标签'],
  [/纺织|服装|衣|布|面料|毛巾|床品|窗帘|羊毛|袜|帽|围巾/, 'REACH 有害物质和成分标签', '成分标签'],
  [/家具|木|竹|柜|桌|椅/, 'REACH 有害物质，买家还可能要 FSC', '人造板按 TSCA Title VI 测甲醛'],
  [/化妆|护肤/, 'CPNP 通报和当地负责人', 'FDA 登记'],
  [/食品|茶|菇|零食|坚果|调味|蜂蜜|罐头|面条|大蒜|海鲜|果/, '农药残留和官方卫生证书', 'FDA 工厂注册'],
];
const OTHER_TESTS = ['REACH 有害物质，适用的产品要 CE 标志', '以买家渠道的要求为准'] as const;

function testsFor(goods: string, market: Market | undefined): string {
  const [europe, america] = TESTS.find(([words]) => words.test(goods))?.slice(1) ?? OTHER_TESTS;
  if (market?.code === 'US') return String(america);
  if (market && isInEuropeanUnion(market)) return String(europe);
  if (market) return '以当地法规和买家的要求为准';
  return `欧盟：${europe}；美国：${america}`;
}

function listPapers({ goods, markets: [market], trade }: Question): string {
  const isOwn = trade.goods.some(({ name }) => name.includes(goods));
  const held = isOwn ? certificatesText(trade) : '';
  return `${goods}出口${market ? `，以${market.name}为例` : ''}，先准备三类文件：

1. **检测报告**：${testsFor(goods, market)}。型号要和装箱单一致。
2. **当地要求**：${market ? countryOf(market).papers : '每个国家不同，告诉我国家，我再列具体的'}。
3. **标签和说明书**：当地语言，写明进口商。

${held ? `你的资料里 ${held}，可以随报价一起发。` : '还没有证书时，先问买家要哪几份，再去送检。'}还在办理的，只写预计时间，不要写“已通过”。`;
}

export const PAPER_TOPICS = {
  battery: `带电池的产品卖到欧盟，先核对四点：

1. **标志**：电池要有 CE 标志和分类回收标识。
2. **登记**：在销售国做电池的生产者责任登记，通常由进口商办，要写进合同。
3. **结构**：2027 年 2 月 18 日起，便携式电池要能由用户自己拆换。
4. **运输**：空运和海运都要 UN38.3 测试报告和 MSDS；纯锂电池不能上客机，订舱前先问货代。

不带电池的产品不受影响。`,
  carbon: `欧盟的碳边境调节机制（CBAM）现在只管钢铁、铝、水泥、化肥、氢和电力。你的产品属于这几类时，买家会向你要生产时的碳排放数据。

其他产品没有强制要求。大买家仍可能发来环保问卷：写清用电量、材料来源和回收比例就够，不知道的留空，不要编。`,
  hazard: ({ goods }) => `${goods}能不能正常发运，看化学品安全说明书（MSDS）和运输鉴定报告：

1. 请有资质的检测机构做一份鉴定，几百元，三五天出结果。
2. 鉴定为普通货物，就按普通货发；粉末、液体、带磁的仍要提前告诉货代。
3. 鉴定为危险品，要用危险品包装和专门的舱位，运费高出不少。

是否限制出口，用 HS 编码在海关网站上查监管条件。`,
  origin: `原产地证在“中国国际贸易单一窗口”申请，海关或贸促会签发：

1. 先给产品做一次预审，填 HS 编码和原料来源。
2. 每批货凭发票、装箱单和提单申请，多数可以自己打印。
3. 把正本或电子件发给买家，他清关时凭它少交关税。

报价之前先问买家要不要，用哪个协定。`,
  packaging: `包装看三点：

1. **木质包装**：实木箱和托盘要热处理或熏蒸，并盖 IPPC 标识；胶合板不用。
2. **外箱**：印上型号、数量、毛重和箱号，单箱最好不超过 20 公斤。
3. **当地标识**：不少国家要求印回收标识和当地语言，打样时就让买家确认。`,
  tariff: ({ goods, trade: { goods: own, isExample }, markets }) => {
    const known = isExample ? undefined : own.find(({ name }) => name === goods);
    return `${known?.hsCode ? `${goods}通常归在 **${known.hsCode}** 下面` : `${goods}的编码要看材质和用途`}，最后两到四位各国不同。报关前请核对两点：

1. **材质和用途**：材质决定章节，成套销售时按主要部件归类。
2. **税率**：欧盟查 TARIC，美国查 HTS 并加上附加关税${markets[0] ? `；${markets[0].name}的税率让买家的报关行给准数` : ''}。

拿不准时，可以向海关申请归类预裁定，结果三年有效。`;
  },
  certificates: listPapers,
} satisfies Answers;
