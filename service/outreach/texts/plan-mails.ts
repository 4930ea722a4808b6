import { isPlural } from '../../trade/agreement';
import { readClaims } from '../../trade/claims';
import type { Trade } from '../../trade/example';
import { cityOf } from '../../trade/sentences';
import { factsInEnglish, sameAs, termsIn } from './facts';
import planMails from './plan-mails.txt?raw';
import { fill, readSentence, type Sentence } from './sentence';

interface MailText {
  subject: string;
  lines: string[];
  rationale: string;
}

/**
 * The beginning of the first mail to a company that is known to buy the goods, and to any other; then each mail: its purpose,
 * subject and paragraphs. They promise nothing that the user has not written himself: {terms} and {order} come from his documents.
 */
const [toBuyer = '', toOther = '', ...MAILS] = planMails.trim().split('\n---\n');
export const PLAN_SENTENCES: readonly Sentence[] = planMails
  .split('\n')
  .map(readSentence)
  .filter(([, chinese]) => chinese);

/** Adds a sentence to others. Those about the goods stand together and name them once. */
export function addSentence(sentences: readonly string[], text: string, goods: string): string[] {
  const subject = `Our ${goods} `;
  const first = text.startsWith(subject) ? sentences.findIndex((one) => one.startsWith(subject)) : -1;
  if (first < 0) return [...sentences, text];
  const next = sentences.findIndex((one, at) => at > first && !/^(?:They|It) /.test(one));
  return sentences.toSpliced(
    next < 0 ? sentences.length : next,
    0,
    text.replace(subject, isPlural(goods) ? 'They ' : 'It '),
  );
}

/** How many of the user's statements a first mail repeats. */
const MAX_STATEMENTS = 2;
/** How a supplier describes himself. */
const ABOUT_US =
  /^(?:Our (?:factory (?!is in )|company|family|\w+ team)|Samples are free|We (?:also )?(?:are an? (?!trading)|design|export|have (?:\d|an? |our|been|customers)|hold|inspect|launch|make|offer|produce|sell|supply|use|can (?:also )?(?:ad[ad]|apply|cut|design|emb|engrave|make|match|pack|print|produce|supply)))/;
/** These answer a buyer, or concern an order. */
const ABOUT_ORDERS =
  /\?$|^(?:Please|We (?:saw|understand))|\b(?:attached|moment|prices?|discounts?|rebate|payment|again|(?:your|the) (?:orders?|goods|samples?))\b/;
/** Whether a sentence suits a first mail: "Our towels are soft", but not "Yes, we can do that." */
const introduces = (sentence: string, goods: string): boolean =>
  (sentence.includes(goods) || ABOUT_US.test(sentence)) && !ABOUT_ORDERS.test(sentence);
/** The facts that each first mail has. */
const TERMS = '打样、交期、认证';
const isTerm = (sentence: string): boolean =>
  termsIn(TERMS).some(({ sentence: [template] }) => sameAs(template)(sentence));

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
  const isSaid = (english: string) =>
    isTerm(english) ||
    wishes.includes(english) ||
    trade.certificates.held.some((certificate) => english.includes(certificate));
  const statements = readClaims(trade.statements, trade).flatMap(({ english = '' }) =>
    introduces(english, goods) && !isSaid(english) ? english : [],
  );
  const terms = factsInEnglish(TERMS, trade);
  const questions = wishes.filter((one) => one.endsWith('?'));
  const said = wishes.filter((one) => !questions.includes(one));
  const own = [...said, ...statements.slice(0, Math.max(0, MAX_STATEMENTS - said.length)), ...terms];
  const values = {
    goods,
    company,
    city: cityOf(trade),
    terms: [...new Set(own)].reduce<string[]>((all, one) => addSentence(all, one, goods), []).join(' '),
    order: factsInEnglish('起订量', trade).join(' '),
  };
  return MAILS.map((mail, at) => {
    const [rationale = '', subject = '', ...lines] = mail
      .replace('{opening}', isBuyer ? toBuyer : toOther)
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
    // The user's own questions are better than the usual one.
    if (!at && questions.length) lines.splice(-1, 1, questions.join(' '));
    return { subject, lines, rationale };
  });
}
