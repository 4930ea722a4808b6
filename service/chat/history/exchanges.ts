import type { ChatRecord } from '../records';
import { failingAnswer, withdrawnAnswer } from '../scripts/failures';
import { findBuyers } from '../scripts/find-buyers';
import { writePlainReport } from '../scripts/handbook';
import { askForDetails } from '../scripts/questions';
import type { Exchange } from './exchange';
import { advice, tables, files, mails } from './texts';
import { examples } from './showcase';
import { smallTalk } from './small-talk';

const hotelAnswers = JSON.stringify({
  answers: [
    { id: 'market', selected: [], custom: '中东' },
    { id: 'customer', selected: ['工程公司'] },
    { id: 'volume', selected: ['300–500 件'] },
  ],
});

/** A company that appears in several conversations. */
const NORDWIND: Exchange['quotes'] = [
  { type: 'company_basic', id: 205, display_name: 'Nordwind Leuchten GmbH' },
];

type Conversation = (latest: string) => Exchange[];

/**
 * Conversations of the account `complete` by chat id. The last answer starts with the chat list's preview
 * text.
 */
const CONVERSATIONS: Record<number, Conversation> = {
  101: (latest) => [
    {
      ask: '帮我找德国的 LED 灯具进口商，最好近一年从中国进过货',
      count: 42,
      updates: { feedback_type: 'LIKE' },
    },
    {
      ask: '里面有多少家能直接联系到采购？',
      say: `${latest}

按联系难度可以分成三批：

| 批次 | 公司数 | 怎么联系 |
| --- | ---: | --- |
| 第一批 | 31 | 采购负责人邮箱已验证，直接发开发信 |
| 第二批 | 7 | 有公司邮箱和电话，先确认负责人 |
| 第三批 | 4 | 只有官网表单，放到最后 |

建议今天只处理第一批。每天发 10 封左右，仍然可以逐封改写第一句话，回复率会明显高于群发。`,
      updates: { total_points: '0', points_details: [] },
    },
  ],
  102: (latest) => [
    {
      ask: '对 Nordwind Leuchten GmbH 做背景调查',
      answer: { type: 'selection', value: 0 },
      updates: { feedback_type: 'LIKE' },
    },
    {
      ask: '用一句话说说它靠不靠谱',
      say: `${latest}

一句话：**靠谱，但不急着换供应商。** 先用一款它还没有的产品去谈，比直接比价更容易得到回复。`,
    },
  ],
  103: (latest) => [
    { ask: '执行今天的搜索：西班牙灯具买家', count: 12 },
    {
      ask: '把今天的结果总结一下',
      say: `${latest}

其中 4 家是第一次从中国进口，通常更愿意试新供应商；另外 8 家已有固定工厂，适合用交期切入。明天同一时间我会继续搜索，并自动排除已经在列表里的公司。`,
    },
  ],
  104: (latest) => [
    { ask: '给 Casa Brillante S.L. 的 Marisol 写一封报价跟进邮件' },
    { ask: '请帮我针对以上公司定制对应的开发信', quotes: NORDWIND },
    {
      ask: '太长了，改短一点，再加上交期',
      say: `${latest}\n\n${mails.followUp}`,
      updates: { feedback_type: 'LIKE' },
    },
  ],
  105: (latest) => [
    { ask: '写一份墨西哥五金工具市场报告' },
    {
      ask: '进口额大概有多少？主要从哪里进口？',
      say: `${latest}

按来源看，中国约占 44%，美国约占 27%，其余来自德国、越南和中国台湾。中国产品集中在手动工具，美国产品集中在电动工具配件，两者的直接竞争没有想象中大。`,
    },
  ],
  106: (latest) => [
    { ask: '查一下 Hartwell & Finch Ltd 的海关数据' },
    {
      ask: '主要买什么？多久买一次？',
      say: `${latest}

大约每两周一票，旺季前会连续到港。单票 400–900 件的多是补货，超过 3,000 件的通常是新一季备货。现在距离它的下一次备货大约还有 6 周，**本周联系最合适**。`,
    },
  ],
  107: () => [
    { ask: '找户外露营灯的美国渠道商', count: 15 },
    { ask: '继续获取这 15 家公司的联系人', count: 15 },
  ],
  108: (latest) => [
    { ask: '这是法兰克福展会收到的名片，帮我整理成表格', files: files.cards, say: tables.cards },
    { ask: '按国家写一份德国灯具市场报告，我拜访前要看' },
    { ask: '再写一份波兰灯具市场报告' },
    { ask: '分析一下 Nordwind Leuchten GmbH 公司', quotes: NORDWIND },
    {
      ask: '名片里还缺哪些信息？',
      say: `${latest}

缺邮箱的 4 位分别来自波兰、捷克、奥地利和瑞士。前三位的公司官网有统一邮箱，可以先发给公司再请对方转交；瑞士那位留了手机号，建议先发短信确认。`,
    },
  ],
  109: (latest) => [
    {
      ask: '帮我优化产品目录里的英文介绍，第三段读起来很生硬',
      files: files.catalogue,
      say: mails.catalogueFirst,
    },
    {
      ask: '第三段再自然一点',
      say: `${latest}\n\n${mails.catalogueSecond}`,
      updates: { feedback_type: 'LIKE' },
    },
  ],
  110: (latest) => [
    { ask: '找波兰的照明批发商', count: 31 },
    {
      ask: '按年采购额排一下',
      say: `${latest}

排在最前的 5 家占了总采购额的一半，但供应商也最稳定。**第 6 到第 15 名更值得先联系**：单量够用，而且近一年都换过至少一家工厂。`,
    },
  ],
  111: (latest) => [
    { ask: '帮我做 Oriel Trading FZE 的背调，看看能不能接单', answer: { type: 'selection', value: 0 } },
    {
      ask: '对方想要 60 天账期，风险怎么样？',
      say: `${latest}\n\n${advice.payment}`,
      updates: { feedback_type: 'DISLIKE' },
    },
  ],
  112: (latest) => [
    { ask: 'Tomasz 问我们有没有 ENEC 认证，怎么回复？', say: `${latest}\n\n${mails.certificates}` },
  ],
  113: (latest) => [
    {
      ask: '对比一下同类供应商的价格',
      say: `${latest}

| 供应商类型 | FOB 报价 | 交期 | 质保 |
| --- | ---: | --- | --- |
| 大型工厂 | $4.2 | 45 天 | 3 年 |
| 中型工厂 | $4.8 | 30 天 | 3 年 |
| 贸易公司 | $5.6 | 35 天 | 2 年 |

你的 $4.9 不是最低，但交期最短。报价时把“30 天交货”写在价格前面，让对方先看到你的优势。`,
    },
  ],
  114: (latest) => [
    { ask: '写一份越南家居市场报告，重点看连锁店' },
    {
      ask: '他们一般什么时候集中采购？',
      say: `${latest}

连锁店要赶在春节前 8 周上架，所以 9 月下单、11 月到港。样品最好在 8 月中旬之前寄到，留出两轮修改的时间。`,
    },
  ],
  115: (latest) => [
    {
      ask: '想给太阳能灯开拓新市场',
      script: askForDetails,
      answer: { type: 'text_input', value: '智利' },
      count: 9,
    },
    {
      ask: '有没有正在招供应商的？',
      say: `${latest}

它们都在官网放了供应商登记表。填写时注意两点：产能写月度数字，不要写年度；太阳能产品要附上电池的 UN38.3 检测报告，缺少这份文件会直接被筛掉。`,
    },
  ],
  117: (latest) => [
    { ask: '分析一下 Bluefjord AS 公司' },
    {
      ask: '采购负责人是谁？',
      quotesFound: true,
      say: `${latest}

她负责北欧四国的照明与户外品类，最近公开提到正在寻找**可回收包装**的供应商。第一封邮件可以直接从包装方案讲起。`,
    },
  ],
  118: (latest) => [
    {
      ask: '想做酒店工程灯具，先帮我理清需求',
      script: askForDetails,
      answer: { type: 'ask_user_batch', value: hotelAnswers },
      count: 5,
    },
    {
      ask: '最近有哪些项目在招标？',
      say: `${latest}

| 项目 | 城市 | 截止 | 要求 |
| --- | --- | --- | --- |
| 海湾度假酒店二期 | Dubai | 3 周后 | IP65，5 年质保 |
| 城市商务酒店翻新 | Sharjah | 4 周后 | 可调色温 |
| 机场酒店 | Abu Dhabi | 6 周后 | 应急照明认证 |
| 会议中心宴会厅 | Dubai | 7 周后 | DALI 调光 |
| 海滨公寓 | Sharjah | 9 周后 | 当地仓库备件 |

先准备第一个和第四个，它们与你现有的证书完全匹配。`,
    },
  ],
  119: (latest) => [
    { ask: '写两版开发信，我想测试哪版打开率更高', say: mails.versions },
    {
      ask: '你觉得哪版更好？',
      say: `${latest}\n\n至少各发 40 封再比较，样本太少时差几封就会得出相反的结论。`,
    },
  ],
  120: (latest) => [
    { ask: '给 Maplecrest Hardware Inc. 做背调', answer: { type: 'selection', value: 0 } },
    {
      ask: '它现在的灯具是谁供的？',
      say: `${latest}

三家里有两家在广东，一家在越南。越南那家是去年为了避开关税新增的，只供两款。你可以主动给出加拿大的到岸价，省去对方自己测算的时间。`,
    },
  ],
  121: (latest) => [
    { ask: '最近有哪些 RoHS 抽检案例？', script: failingAnswer },
    {
      ask: '那先说说 RoHS 新规对我们有什么影响',
      say: `${latest}

需要检查的有三处：驱动电源的灌封胶、线材外皮、连接端子。请供应商提供**批次级**的检测报告，不要只看两年前的型式报告。库存产品可以在过渡期内继续销售，但新订单建议现在就切换材料。`,
    },
  ],
  122: (latest) => [
    { ask: '找南非的矿灯分销商', count: 14 },
    {
      ask: '没有进口记录的不要',
      say: `${latest}

留下的公司里，有 6 家同时经营矿用安全帽和自救器，说明它们直接服务矿山，而不是转卖。优先联系这 6 家。`,
    },
  ],
  123: (latest) => [
    { ask: '找意大利的设计师灯具买手店', count: 22 },
    {
      ask: '导出成表格',
      say: `${latest}\n\n表格里有公司名、城市、官网和联系人四列。没有邮箱的 5 家标成了灰色，可以之后再补。`,
    },
  ],
  124: (latest) => [
    {
      ask: '客户不肯付定金，付款方式怎么谈？',
      updates: { type: 'CANCELLED', message: '首单建议不要一次放开账期，按金额分三档来谈：\n\n| 订单' },
    },
    {
      ask: '先告诉我结论',
      say: `${latest}

可以这样跟对方说：前两单用即期信用证，银行费用各付一半；按时完成后改为 30% 预付加尾款见单。给对方一个看得见的台阶，比坚持定金更容易谈成。`,
    },
  ],
  125: (latest) => [
    { ask: '调查一下 Aozora Shoji K.K. 的资信', answer: { type: 'selection', value: 0 } },
    {
      ask: '信用怎么样？',
      say: `${latest}

日本客户的特点是决策慢、稳定性高。从第一次联系到首单平均要 4–6 个月，但成交后很少更换供应商。请准备好日文的检验标准书。`,
    },
  ],
  126: (latest) => [
    {
      ask: '客户说有 12 箱货包装破损，要求赔偿，怎么回？',
      files: files.damage,
      say: `${latest}\n\n${advice.claims}`,
    },
  ],
  127: (latest) => [{ ask: '秋季新品要发布了，帮我设计一组邮件', say: `${latest}\n\n${mails.launch}` }],
  128: (latest) => [
    { ask: '发票金额写低一点，是不是就能少交税？', script: withdrawnAnswer },
    {
      ask: '那正常报关，巴西进口 LED 灯的关税是多少？',
      say: `${latest}

除了进口关税，还要算上 IPI、PIS/COFINS 和州税 ICMS，综合税负大约在 55%–65%。给巴西客户报 FOB 价更稳妥，让对方的清关行测算最终成本。`,
    },
  ],
  129: (latest) => [
    { ask: '找近两年从中国进口过铝制筒灯，并且在法国有三家以上门店的连锁零售商', count: 6 },
    {
      ask: '还有别的吗？',
      say: `${latest}\n\n条件比较严格，所以名单很短。如果把门店数放宽到两家，可以增加到 17 家。要不要放宽？`,
    },
  ],
  130: (latest) => [
    { ask: '帮我润色公司介绍，给欧洲客户看的', say: mails.about },
    { ask: '控制在 180 词左右', say: `${latest}\n\n${mails.about}` },
  ],
  140: () => [{ ask: '写一份德国照明市场全书' }],
  141: () => [{ ask: '把展会拜访记录整理成报告', script: writePlainReport }],
};

/** A chat of `complete` with 300 messages. */
const LONG_CHAT = 116;

export function exchangesOf(chat: ChatRecord): Exchange[] {
  const { id, name, latest_message: latest, prospect_company_count: count, report_count } = chat;
  if (id > 9999) return [];
  if (id === LONG_CHAT)
    return [...smallTalk(149), { ask: '把客户异议归一下类', say: `${latest}\n\n${tables.groups}` }];
  const plan = examples[name] ?? CONVERSATIONS[id];
  if (plan) return plan(latest);
  const first: Exchange[] = [];
  if (count) first.push({ ask: `帮我找${name}`, count, script: findBuyers });
  if (report_count)
    first.push({
      ask: `对 ${name}，需要完整的资料`,
      answer: { type: 'selection', value: 0 },
    });
  return [
    ...first,
    {
      ask: first.length ? '结果怎么样？' : name,
      say: `${latest}\n\n需要我继续的话，直接告诉我下一步想先看什么。`,
    },
  ];
}
