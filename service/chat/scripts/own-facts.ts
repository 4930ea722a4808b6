import { companyInEnglish } from '../../outreach/texts/facts';
import type { Trade } from '../../trade/example';
import { findStatedGoods } from '../../trade/find-goods';
import type { ScriptInput } from './script';

const days = (count: string | undefined) => count && `${count} 天`;
function certificatesOf({ certificates: { held, pending } }: Trade): string {
  const parts = [
    held.length && `已有 ${held.join('、')}`,
    pending.length && `还没有拿到 ${pending.join('、')}`,
  ];
  return parts.filter(Boolean).join('；');
}
const FACTS: [words: RegExp, name: string, read: (trade: Trade) => string | undefined][] = [
  [
    /产品|[卖做]什么|卖啥|主营/,
    '产品',
    ({ goods, isExample }) => (isExample ? '' : goods.map(({ name }) => name).join('、')),
  ],
  [/起订|MOQ|最[低少]\s*\d|\d+\S?起/i, '起订量', ({ facts }) => facts.moq],
  [/交期|交货|货期|大货/, '交期', ({ facts }) => days(facts.leadDays)],
  [/打样|出样|样品/, '打样', ({ facts }) => days(facts.sampleDays)],
  [/[付收]款|[定订]金|[TL]\/?[TC]|信用证|电汇/, '付款方式', ({ facts }) => facts.payment],
  [/在哪|地址|搬/, '所在地', ({ facts }) => facts.city],
  [/产能|产量/, '产能', ({ facts }) => facts.capacity],
  [/英文(?:公司)?名/, '公司英文名', companyInEnglish],
  [/证书|认证|资质|[拿通办有].*[A-Z]{2}/, '证书', certificatesOf],
];

/** Answers questions about the user's own company: "我们的起订量是多少？". */
export function readOwnFacts({ text, trade, hasKnowledgeBase }: ScriptInput): string {
  const asked = FACTS.filter(([words]) => words.test(text));
  const lines = (asked.length ? asked : FACTS).map(
    ([, name, read]) => `- **${name}**：${read(trade) || '还没有写，上传一份有这一项的资料就会补上'}`,
  );
  return `${hasKnowledgeBase ? '企业档案里写的是' : '我现在知道的是'}：\n\n${lines.join('\n')}`;
}

/** Answers a user who tells something about his company. */
export function confirmTrade({ text, trade }: ScriptInput): string {
  const stated = findStatedGoods(text);
  const named = stated?.name ?? trade.goods[0].name;
  // "还做蹄钉" names only a part of his goods.
  const goods = trade.goods.find(({ name }) => name.includes(named))?.name ?? named;
  const isKnown = trade.goods.some(({ name }) => goods.includes(name) || name.includes(goods));
  const facts = FACTS.flatMap(([words, name, read]) =>
    words.test(text) && read(trade)
      ? `- **${name}**：${read(trade)?.replace(/^(?:月产能|以后|现在|我们|付款|方式|都|是|改成|只[收做]|\s)+/, '')}`
      : [],
  );
  const noted = isKnown
    ? `你们做**${goods}**，找客户和写邮件时都会用到。`
    : `这个对话里按**${goods}**来。企业档案里写的是${trade.goods[0].name}。`;
  return [
    facts.length ? `记住了，以后都按这个写：\n\n${facts.join('\n')}` : trade.isExample ? '好。' : '记住了。',
    trade.isExample
      ? '你们做什么产品？告诉我一声，例如“我们是做不锈钢厨具的”。'
      : (stated || !facts.length) && noted,
    !facts.length &&
      '交期、起订量、证书和优势也可以告诉我，或者放进「企业档案」：上传一份产品资料就行，不用再说一遍。',
  ]
    .filter(Boolean)
    .join('\n\n');
}
