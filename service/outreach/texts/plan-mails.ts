import { claimInEnglish } from '../../trade/claims';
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
We are based in {city}, and would like to supply you. = 我们在{city}，希望能为你们供货。`,
  other: `We are based in {city}, and would like to supply {company} with {goods}. = 我们在{city}，希望能为 {company} 供应{goods}。`,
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

{strengths}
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

/**
 * The mails to a company about these goods.
 * @param isBuyer the company is known to buy them
 * @param wishes what the first mail should say, besides the user's earlier statements
 */
export function mailTexts(
  company: string,
  goods: string,
  isBuyer: boolean,
  trade: Trade,
  wishes: readonly string[] = [],
): MailText[] {
  const claims = [...wishes, ...trade.statements].flatMap((clause) => claimInEnglish(clause, trade) ?? []);
  const isAboutGoods = (sentence: string) => sentence.startsWith(`Our ${goods} `);
  const strengths = [...new Set(claims)]
    .filter((claim) => !isFact(claim))
    .slice(0, Math.max(2, wishes.length));
  const values = {
    goods,
    company,
    city: cityOf(trade),
    strengths: [
      ...strengths.filter(isAboutGoods).map((one, at) => (at ? one.replace(`Our ${goods}`, 'They') : one)),
      ...strengths.filter((one) => !isAboutGoods(one)),
    ].join(' '),
    terms: factsInEnglish('打样、交期、认证', trade),
    order: factsInEnglish('起订量', trade),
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
          .trim(),
      )
      .filter(Boolean);
    return { subject, lines, rationale };
  });
}
