import { readClaims } from '../../trade/claims';
import type { Trade } from '../../trade/example';
import { cityOf } from '../../trade/sentences';
import { factsInEnglish, isFact } from './facts';
import { fill, readSentence, type Sentence } from './sentence';

interface MailText {
  subject: string;
  lines: string[];
  rationale: string;
}

/** The beginning of the first mail to a company that is known to buy these goods, and to any other. */
const OPENINGS = {
  buyer: `I saw that {company} buys {goods}. = 我看到 {company} 在采购{goods}。
We supply them from {city}, and would like to work with you. = 我们在{city}供应这类产品，希望和你们合作。`,
  other: `We supply {goods} from {city}, and would like to work with {company}. = 我们在{city}供应{goods}，希望和 {company} 合作。`,
};

/**
 * The purpose of each mail, then its subject and its paragraphs. They promise nothing that the user has not written
 * himself: {terms} and {order} come from his documents.
 */
const MAILS = [
  [
    '首封介绍身份，只提一个容易回答的问题',
    `
Quick question about {goods} = 关于{goods}的一个小问题

{opening}

{terms}

May I send you photos and prices of a few products that could suit you? = 可以把几款适合你们的产品照片和价格发给你看看吗？`,
  ],
  [
    '第二封提出按对方的用量报价',
    `
Your next order of {goods} = 你们下一次采购{goods}

I wrote to you a few days ago about {goods}. = 几天前我给你写过信，介绍{goods}。
{order}

If you tell me which products and quantities you usually buy, I will prepare a quotation. = 告诉我你们平时采购哪些产品、多少数量，我就准备一份报价。

When do you plan your next order? = 你们计划什么时候下一次采购？`,
  ],
  [
    '最后一封轻提醒，只需要简单回复',
    `
Should I write again later? = 以后再联系你，可以吗？

I know how full a buyer’s inbox is, so this is my last note for now. = 我知道采购的邮箱总是很满，所以这是我近期的最后一封邮件。

If a quotation for {goods} would help, a short “yes” is enough. = 如果需要{goods}的报价，简单回复“可以”就行。
If the timing is wrong, just tell me when to write again. = 如果现在不合适，告诉我什么时候再联系。`,
  ],
] as const;

export const PLAN_SENTENCES: readonly Sentence[] = [
  ...Object.values(OPENINGS),
  ...MAILS.map(([, text]) => text),
]
  .flatMap((text) => text.split('\n').map(readSentence))
  .filter(([, chinese]) => chinese);

/** Sentences about the goods come first, and name them once. */
function joinSentences(sentences: readonly string[], goods: string): string {
  const subject = `Our ${goods} `;
  const aboutGoods = sentences.filter((one) => one.startsWith(subject));
  const others = sentences.filter((one) => !one.startsWith(subject));
  return [...aboutGoods.map((one, at) => (at ? one.replace(subject, 'They ') : one)), ...others].join(' ');
}

/** How many of the user's statements a first mail repeats. */
const MAX_STATEMENTS = 2;

/**
 * The mails to a company about these goods.
 * @param isBuyer the company is known to buy them
 * @param wishes sentences for the first mail
 */
export function mailTexts(
  company: string,
  goods: string,
  isBuyer: boolean,
  trade: Trade,
  wishes: readonly string[] = [],
): MailText[] {
  const statements = readClaims(trade.statements, trade).flatMap(({ english }) =>
    !english || isFact(english) || wishes.includes(english) ? [] : english,
  );
  const terms = factsInEnglish('打样、交期、认证', trade);
  const own = [...wishes, ...statements.slice(0, Math.max(0, MAX_STATEMENTS - wishes.length)), ...terms];
  const values = {
    goods,
    company,
    city: cityOf(trade),
    terms: joinSentences([...new Set(own)], goods),
    order: factsInEnglish('起订量', trade).join(' '),
  };
  return MAILS.map(([rationale, text]) => {
    const [subject = '', ...lines] = text
      .replace('{opening}', OPENINGS[isBuyer ? 'buyer' : 'other'])
      .trim()
      .split('\n\n')
      .map((paragraph) =>
        paragraph
          .split('\n')
          .map((line) => fill(readSentence(line)[0], values))
          .join(' ')
          // Names such as "Sp. z o.o." end with a full stop.
          .replaceAll('..', '.')
          .trim(),
      )
      .filter(Boolean);
    return { subject, lines, rationale };
  });
}
