import type { Trade } from '../../../trade/example';
import type { Question, Answers } from './topic';

const days = (count: string | undefined) => count && `${count} 天`;
function certificatesOf({ certificates: { held, pending } }: Trade): string {
  const parts = [
    held.length && `已有 ${held.join('、')}`,
    pending.length && `还没有拿到 ${pending.join('、')}`,
  ];
  return parts.filter(Boolean).join('；');
}
const FACTS: [words: RegExp, name: string, read: (trade: Trade) => string | undefined][] = [
  [/起订|MOQ/i, '起订量', ({ facts }) => facts.moq],
  [/交期|交货|货期/, '交期', ({ facts }) => days(facts.leadDays)],
  [/打样|出样|样品/, '打样', ({ facts }) => days(facts.sampleDays)],
  [/付款/, '付款方式', ({ facts }) => facts.payment],
  [/产能|产量/, '产能', ({ facts }) => facts.capacity],
  [/证书|认证/, '证书', certificatesOf],
];

function readOwnFacts({ text, trade }: Question): string {
  const asked = FACTS.filter(([words]) => words.test(text));
  const lines = (asked.length ? asked : FACTS).map(
    ([, name, read]) => `- **${name}**：${read(trade) || '还没有写，上传一份有这一项的资料就会补上'}`,
  );
  return `企业档案里写的是：\n\n${lines.join('\n')}`;
}

/** Questions about the user's own company: "我们的起订量是多少？". */
export const OWN_TOPICS = {
  own: readOwnFacts,
} satisfies Answers;
