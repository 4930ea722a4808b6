import type { ProspectCompany } from '../../prospects/records';
import type { Trade } from '../../trade/example';
import { englishName, goodsOf } from '../../trade/goods';
import { certificatesInEnglish, cityOf, deliveryTimesInEnglish } from '../../trade/sentences';
import { fill, type Sentence } from './sentence';

interface MailTemplate {
  subject: Sentence;
  /** Paragraphs of sentences. */
  lines: Sentence[][];
  rationale: string;
}
interface MailText {
  subject: string;
  lines: string[];
  rationale: string;
}

/** Delivery times and certificates, whose sentences come from the user's trade. */
const FACTS: Sentence = ['{facts}', ''];
/** The first sentence to a company that is known to sell these goods, and to any other. */
const OPENINGS: Record<'seller' | 'other', Sentence[]> = {
  seller: [
    ['I saw that {company} sells {goods}.', '我看到 {company} 在经营{goods}。'],
    ['We produce in {city} and would like to supply you.', '我们在{city}生产，希望能为你们供货。'],
  ],
  other: [
    [
      'We make {goods} in {city} and would like to supply {company}.',
      '我们在{city}生产{goods}，希望能为 {company} 供货。',
    ],
  ],
};

const MAILS: readonly MailTemplate[] = [
  {
    subject: ['Quick question about your range of {goods}', '想请教一下你们的{goods}产品线'],
    lines: [
      [FACTS],
      [
        [
          'Would it make sense to send you three models that fit your current price range?',
          '要不要寄三款适合你们目前价位的样式给你看看？',
        ],
      ],
    ],
    rationale: '首封介绍身份，只提一个容易回答的问题',
  },
  {
    subject: ['Restocking {goods} before the season', '旺季前补货：{goods}'],
    lines: [
      [
        [
          'One more thing that may be useful: a first order can mix several models of our {goods}, so that you see what sells.',
          '还有一点可能对你有用：首单可以混装几款{goods}，先看看哪款好卖。',
        ],
      ],
      [
        [
          'The price list is ready, and I can send it together with photos of this week’s production.',
          '报价单已经准备好，可以连同本周的生产照片一起发给你。',
        ],
      ],
      [['Which of your lines has the longest lead time at the moment?', '你们目前哪条产品线的交期最长？']],
    ],
    rationale: '第二封补充首单可以混装',
  },
  {
    subject: ['Samples for {company}?', '给 {company} 寄样品？'],
    lines: [
      [
        [
          'I know how full a buyer’s inbox is, so this is my last note for now.',
          '我知道采购的邮箱总是很满，所以这是我近期的最后一封邮件。',
        ],
      ],
      [
        [
          'If you like, I will send two samples and the price list, free of charge.',
          '如果你愿意，我可以免费寄两款样品，并附上报价单。',
        ],
        ['A short “yes” or “not now” is enough.', '简单回复“可以”或“暂时不用”就行。'],
      ],
    ],
    rationale: '最后一封轻提醒，主动提出寄样',
  },
];

export const PLAN_SENTENCES: readonly Sentence[] = [
  ...Object.values(OPENINGS).flat(),
  ...MAILS.flatMap(({ subject, lines }) => [subject, ...lines.flat()]),
].filter((sentence) => sentence !== FACTS);

/** The mail texts for a company, about the goods for which it was found or the user's main goods. */
export function mailTexts(company: ProspectCompany, trade: Trade): MailText[] {
  const sold = goodsOf(company);
  const values = {
    goods: englishName(sold ?? trade.goods[0], trade.goods),
    company: company.display_name,
    city: cityOf(trade),
    facts: `${deliveryTimesInEnglish(trade)}${certificatesInEnglish(trade)}`,
  };
  const write = (sentences: readonly Sentence[]) =>
    sentences.map(([english]) => fill(english, values)).join(' ');
  return MAILS.map(({ subject, lines, rationale }, index) => ({
    subject: write([subject]),
    lines: [...(index ? [] : [OPENINGS[sold ? 'seller' : 'other']]), ...lines].map(write),
    rationale,
  }));
}
