import { companyInEnglish } from '../../outreach/texts/facts';
import { SALES_TEAM, type Trade } from '../../trade/example';
import { findStatedGoods } from '../../trade/find-goods';
import { isLatin } from '../../trade/goods';
import { correctedAmount, readStatements } from '../../trade/statements';
import { PER_VARIANT } from '../../trade/company-facts';
import { FILLERS } from '../../trade/other-names';
import { QUESTION } from './evidence';
import type { ScriptInput } from './script';

const PRICE = /\d\s*(?:美[元金]|欧元?|USD|元|刀|毛|块)/i;
const days = (count: string | undefined) => count && `${count} 天`;
function companyOf(trade: Trade): string {
  const english = companyInEnglish(trade);
  const names = [isLatin(trade.company) ? '' : trade.company, english && `英文 ${english}`];
  return names.filter(Boolean).join('，');
}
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
  [/公司(?:英文|全)?名|叫什么|英文名/, '公司', companyOf],
  [/署名|落款|我是谁|我叫/, '署名', ({ sender }) => (sender === SALES_TEAM ? '' : sender)],
  [
    /(?:最[低少小])?起订量?|MOQ|最[低少]\s*\d|\d+\S?起/i,
    '起订量',
    ({ facts, notes = [] }) => facts.moq || notes.find((note) => PER_VARIANT.test(note)),
  ],
  [/交期|交货|货期|大货/, '交期', ({ facts }) => days(facts.leadDays)],
  [/打[样版板]|出样|样品/, '打样', ({ facts }) => days(facts.sampleDays)],
  [/[付收]款|[定订]金|[TL]\/?[TC]|信用证|电汇/, '付款方式', ({ facts }) => facts.payment],
  [/在哪|地址|搬/, '所在地', ({ facts }) => facts.city],
  [/产能|产量/, '产能', ({ facts }) => facts.capacity],
  [/多少人|几个人|人数/, '员工', ({ facts }) => facts.employees && `${facts.employees} 人`],
  [/认?证书?|资质|[拿通办有].*[A-Z]{2}/, '证书', certificatesOf],
  [/报?价格?|多少钱/, '价格', ({ notes = [] }) => notes.filter((note) => PRICE.test(note)).join('；')],
  [/优势|卖点|市场|客户/, '另外', ({ notes = [] }) => notes.filter((note) => !PRICE.test(note)).join('；')],
];
const known = (trade: Trade, facts = FACTS) =>
  facts.flatMap(([, name, read]) => (read(trade) ? `- **${name}**：${read(trade)}` : []));

const EMPTY_WORDS = new RegExp(`${QUESTION.source}|${FILLERS.source}|我|你|记得|知道|现在|目前|刚才`, 'gu');
/** What is known about the subject of a question: "样品免费" for "样品收费吗". */
function findTold(text: string, trade: Trade) {
  const pairs = text.replaceAll(EMPTY_WORDS, ' ').matchAll(/(?=([^\s，,。]{2}))/g);
  const subjects = Array.from(pairs, ([, pair]) => pair!);
  const isTold = (line = '') => subjects.some((subject) => line.includes(subject));
  return {
    named: FACTS.filter(
      ([words, name, read]) => words.test(text) || (name !== '另外' && isTold(read(trade))),
    ),
    notes: (trade.notes ?? []).filter(isTold),
  };
}

/** Whether a question is only about what the user has told: "MOQ 呢", but not "MOQ 怎么定". */
export function asksWhatIsTold(text: string, trade: Trade): boolean {
  if (!QUESTION.test(text) || /客户|[几哪]家/.test(text)) return false;
  const { named, notes } = findTold(text, trade);
  const told = named.filter(([, name, read]) => name !== '另外' && read(trade));
  const rest = told.reduce((words, [subject]) => words.replace(subject, ' '), text);
  const everything = known(trade).join('\n');
  return (
    told.length + notes.length > 0 &&
    rest
      .replaceAll(EMPTY_WORDS, ' ')
      .split(/[\s\p{P}]+/u)
      .every((word) => everything.includes(word))
  );
}

/** Answers questions about the user's own company: "我们的起订量是多少？". */
export function readOwnFacts({ text, trade, hasKnowledgeBase }: ScriptInput): string {
  const { named, notes } = findTold(text, trade);
  const asked = named.length || notes.length ? named : FACTS;
  const missing = asked.flatMap(([, name, read]) =>
    read(trade) || name === '另外' || notes.length ? [] : name,
  );
  const facts = known(trade, asked);
  return [
    `${hasKnowledgeBase ? '企业档案里写的是' : '我现在知道的是'}：`,
    [...facts, ...notes.flatMap((note) => (facts.join('').includes(note) ? [] : `- ${note}`))].join('\n'),
    missing.length && `还不知道${missing.join('、')}，告诉我一声，或者上传一份产品资料。`,
  ]
    .filter(Boolean)
    .join('\n\n');
}

/** Answers a user who tells something about his company, with all that it has understood. */
export function confirmTrade({ text, trade }: ScriptInput): string {
  const goods = findStatedGoods(text);
  const { names, ...about } = readStatements([text]);
  const nothing = {
    company: '',
    certificates: { held: [], pending: [] },
    sender: names.contact ?? SALES_TEAM,
  };
  const stated = { ...trade, ...nothing, ...about, facts: { ...about.facts, ...names }, isExample: !goods };
  const corrected = correctedAmount(text);
  const facts = FACTS.filter(([, , read]) => read(stated) || (corrected && read(trade)?.includes(corrected)));
  // "也收信用证" adds to what was known.
  const lines = known({ ...trade, notes: corrected ? (trade.notes ?? []) : about.notes }, facts);
  const isOther =
    goods && !trade.goods.some(({ name }) => goods.name.includes(name) || name.includes(goods.name));
  return [
    lines.length ? `记住了，以后都按这个写：\n\n${lines.join('\n')}` : '好。',
    about.notes.length > 0 && '“另外”里的话，英文有把握的才写进邮件；一定要写上哪句，写信时告诉我。',
    isOther && `这个对话里按**${goods.name}**来。企业档案里写的是${trade.goods[0].name}。`,
    trade.isExample && '你们做什么产品？告诉我一声，例如“我们是做不锈钢厨具的”。',
  ]
    .filter(Boolean)
    .join('\n\n');
}
