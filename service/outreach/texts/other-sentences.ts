import { readSentence, type Sentence } from './sentence';

/** Sentences that every mail may contain. */
export const OPENING_WISH: Sentence = ['I hope you are doing well.', '希望你一切顺利。'];
export const CLOSING_THANKS: Sentence = ['Thank you very much for your time.', '非常感谢你抽时间阅读。'];
export const AWAY: Sentence = [
  'I am out of office until Monday and will answer when I am back.',
  '我休假到周一，回来后会回复你。',
];

/** The first sentences of a preview. */
export const PREVIEW_OPENINGS: readonly Sentence[] = [
  [
    'I came across your {goods} while looking at importers in Hamburg.',
    '我在了解汉堡的进口商时，看到了你们的{goods}。',
  ],
  [
    'Your spring catalogue caught my eye: the {goods} in particular.',
    '你们的春季目录引起了我的注意，特别是{goods}。',
  ],
  ['A quick question from a factory in {city}.', '来自{city}一家工厂的小问题。'],
];
export const PREVIEW_QUESTION: Sentence = ['Shall I send you photos and prices?', '要把照片和价格发给你吗？'];

/** Greetings, signatures, and replies with a special form. */
export const OTHER_SENTENCES: readonly Sentence[] = [
  OPENING_WISH,
  CLOSING_THANKS,
  AWAY,
  ...PREVIEW_OPENINGS,
  PREVIEW_QUESTION,
  ...`
Hi there, = 你好：
Hello, = 你好：
Hi {name}, = {name}，你好：
Hello {name}, = {name}，你好：
Dear {name}, = 尊敬的 {name}：
Best regards = 此致
Best regards, = 此致
Kind regards = 此致
Kind regards, = 此致
Sales Manager = 销售经理
Sales Team = 销售团队
Purchasing Team = 采购部
Thanks, I am forwarding this to our buyer. = 谢谢，我把这封邮件转给我们的采购。
Could you also tell me about your certificates? = 能再介绍一下你们的证书吗？
we like the {goods}. = 我们喜欢你们的{goods}。
Please quote: = 请报价：
Lantern, {number} lm = 露营灯，{number} 流明
Item = 产品
Qty = 数量
Samples first, please. = 请先寄样品。
Our terms apply. = 适用我们的采购条款。
please find our supplier questionnaire below. = 下面是我们的供应商问卷。
Please describe your process for item {number} of our quality agreement. = 请说明你们如何执行我们质量协议的第 {number} 条。`
    .trim()
    .split('\n')
    .map(readSentence),
];
