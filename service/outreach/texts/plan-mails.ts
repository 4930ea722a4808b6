import { patternOf } from '../../edit-requests/patterns';
import { asideIn } from '../../edit-requests/asides';
import { isPlural } from '../../trade/agreement';
import { readClaims, typedFor, type Claim } from '../../trade/claims';
import { findCertificates } from '../../trade/company-facts';
import type { Trade } from '../../trade/example';
import { englishName, UNNAMED } from '../../trade/goods';
import type { Offer } from '../../trade/offer';
import { partNamed } from '../../trade/other-names';
import { cityOf } from '../../trade/sentences';
import { findSentences, withoutItems } from './find-sentences';
import { factIn, factsInEnglish, includesFact, termsIn, withoutRepeated } from './facts';
import { paragraphOf } from './mail-paragraphs';
import planMails from './plan-mails.txt?raw';
import { fill, readSentence } from './sentence';

/**
 * The beginning of the first mail to a company that is known to buy the goods, or others, and to any other company; then each mail:
 * its purpose, subject and paragraphs. They promise nothing that the user has not written himself: {terms} and {order} come from his documents.
 */
const [toBuyer = '', toSimilar = '', toOther = '', ...MAILS] = planMails.trim().split('\n---\n');
/** The mails to the first person at a company; the others are for the second one. */
const FIRST_PERSON = 3;

/** Adds a sentence to others. Those about the goods stand together and name them once. */
export function addSentence(sentences: readonly string[], added: string, goods: string): string[] {
  const isAboutGoods =
    /^(?:They|It) /.test(sentences.at(-1) ?? '') || sentences.at(-1)?.startsWith(`Our ${goods} `);
  // "Our mugs are …. We can print your logo on them."
  const text = isAboutGoods
    ? added.replace(new RegExp(`(?<! of) our ${goods}(?=[ .,])`), isPlural(goods) ? ' them' : ' it')
    : added;
  const [about = '\n'] = /^About our [^:]+: /.exec(text) ?? [];
  const same = sentences.findIndex((one) => one.startsWith(about));
  if (same >= 0) return sentences.with(same, `${sentences[same]!.slice(0, -1)}; ${text.slice(about.length)}`);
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

/** How many of the user's selling points a mail has. The second mail has the next ones. */
export const MAX_POINTS = 3;
const ABOUT_US = patternOf('about us');
const ABOUT_ORDERS = patternOf('about orders');
/** Whether a sentence suits a first mail: "Our towels are soft", but not "Yes, we can do that." */
const introduces = (sentence: string, goods: string): boolean =>
  (sentence.includes(goods) || ABOUT_US.test(sentence)) && !ABOUT_ORDERS.test(sentence);
/** The facts that each first mail has. */
const TERMS = '打样、交期、认证、验厂';
const NO_POINT = patternOf('no point');
/** What the user has said in favour of his goods and company, apart from terms. Without `english`, he must be asked for it. */
export function sellingPoints(trade: Trade, goods: string): Claim[] {
  const { notes = [], statements, certificates } = trade;
  const isCertificate = (english: string) =>
    findCertificates(english).held.some((one) => certificates.held.includes(one));
  // Notes are parts of statements: "承重35公斤 5年质保".
  const others = statements.filter((clause) => !notes.some((note) => clause.includes(note)));
  return readClaims([...notes, ...others], trade).flatMap((claim) => {
    const range = claim.english ? undefined : rangeIn(claim.clause);
    const { clause, english } = range
      ? { ...claim, english: `We ${/[也还]/.test(claim.clause) ? 'also ' : ''}make ${range}.` }
      : claim;
    const isPoint = english
      ? typedFor(clause, trade) ||
        (introduces(english, goods) && !termsIn(TERMS).includes(factIn(english)!) && !isCertificate(english))
      : notes.includes(clause) && !NO_POINT.test(clause) && !termsIn(clause).length && !asideIn(clause);
    return isPoint && !includesFact(`${goods}.`, english ?? clause, goods) ? { clause, english } : [];
  });
}
/** The goods of a clause that names nothing else: "棉袜、运动袜、船袜", "也做手套". */
const rangeIn = (clause: string): string | undefined =>
  /[、和及]|^.{2,6}$/.test(clause)
    ? partNamed(
        clause.replaceAll(
          /^(?:主要|也|还|产品)*(?:[做有产是]|生产|经营)|(?:代?加工|代工|生产|制造|都[做有]|这些|之类的?|等等?)$/g,
          '',
        ),
      )
    : undefined;

/** A clause can be several sentences. */
const sentencesIn = (text: string): string[] => text.split(/(?<=[.?!]) (?=[A-Z])/).filter(Boolean);

/**
 * The mails in which the user offers goods to a company.
 * @param wishes sentences for one of the mails
 * @param wished the place of this mail
 * @param isSecond the mails go to the second person at the company
 */
export function mailTexts(
  company: string,
  offer: Offer,
  trade: Trade,
  wishes: readonly string[] = [],
  wished = 0,
  isSecond = false,
) {
  const goods = englishName(offer.product, trade.englishNames);
  const bought = offer.bought && englishName(offer.bought, trade.englishNames);
  const wanted = wishes.flatMap(sentencesIn);
  const questions = wanted.filter((one) => /\?$|^If you are interested/.test(one));
  const said = wanted.filter((one) => !questions.includes(one));
  const claims = sellingPoints(trade, goods);
  const points = claims.flatMap(({ english = '' }) => sentencesIn(english));
  const known = withoutRepeated([...said, ...points], goods);
  const count = Math.max(MAX_POINTS, said.length);
  // The second person reads first what the first one reads later.
  const own = isSecond ? [...known.slice(count), ...known.slice(0, count)] : known;
  const first = own.slice(0, count);
  const translate = (text: string) => claims.find(({ english }) => english?.includes(text))?.clause ?? text;
  const { unwanted = [] } = trade;
  const withoutUnwanted = (sentence: string) =>
    unwanted.reduce((text, request) => {
      const mail = { subject: '', greeting: [], body: [paragraphOf(text)], signature: [] };
      const { sentences, items } = findSentences(request, mail, { trade, translate });
      return sentences.length ? withoutItems(text, items) : text;
    }, sentence);
  const join = (sentences: readonly string[]) =>
    withoutRepeated(sentences.map(withoutUnwanted).filter(Boolean), goods)
      .reduce<string[]>((all, one) => addSentence(all, one, goods), [])
      .join(' ');
  const values = {
    goods,
    bought: bought ?? '',
    company,
    city: cityOf(trade),
    terms: join([...first, ...factsInEnglish(TERMS, trade)]),
    order: join([...own.slice(count, count + MAX_POINTS), ...factsInEnglish('起订量、产能', trade)]),
  };
  const opening = bought === goods ? toBuyer : bought && bought !== UNNAMED ? toSimilar : toOther;
  return (isSecond ? MAILS.slice(FIRST_PERSON) : MAILS.slice(0, FIRST_PERSON)).map((mail, at) => {
    const [rationale = '', subject = '', ...lines] = mail
      .replace('{opening}', opening)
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
    if (at === wished && questions.length) lines.splice(-1, 1, questions.join(' '));
    if (at && at === wished) lines[0] = [lines[0], ...said].join(' ');
    return { subject, lines, rationale };
  });
}
