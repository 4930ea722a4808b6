import { patternOf } from '../../edit-requests/patterns';
import { beginningOf, clausesOf, contentOf, quotedIn, replaceWords } from '../../edit-requests/read-request';
import { claimInEnglish } from '../../trade/claims';
import type { Trade } from '../../trade/example';
import { nameOfOwn } from '../../trade/goods';
import { cityIn } from '../../trade/places';
import { cityOf } from '../../trade/sentences';
import { namedIn, QUESTION_NAMES } from './buyer-questions';
import { factIn, FACTS, saidAbout } from './facts';
import { bodyOf, changeSentences, refuse, type EditContext, type Mail, type MailEdit } from './mail-edit';
import { partNamedIn } from './mail-paragraphs';

export const UNWANTED = patternOf('unwanted');
const AROUND_SUBJECT = patternOf('around subject');
/** The English words that a request quotes from the mail: "per model那句", "“We ship weekly.”". */
function wordsQuotedIn(request: string): string {
  const [latin = ''] = /[A-Za-z][^\p{sc=Han}「“『"，。；！？、]*/u.exec(request) ?? [];
  return (quotedIn(request) ?? latin).trim();
}
const contains = (sentence: string, words: string): boolean =>
  words.includes(sentence) || replaceWords(sentence.toLowerCase(), words.toLowerCase(), '').count > 0;

const pairsOf = (text: string): string[] => Array.from(text.slice(1), (sign, at) => text.charAt(at) + sign);
const list = (sentences: readonly string[]): string => sentences.map(beginningOf).join('、');

interface Found {
  sentences: string[];
  /** Patterns of what the request names in them. */
  items: string[];
  /** What was not found, or is unclear. */
  problems: string[];
}
/** The sentences that a request means: those with the words that it quotes, at the place that it names, or about its subject. */
export function findSentences(request: string, mail: Mail, context: EditContext): Found {
  // "per model那句和样品那句"
  const found = request.split(/(?<=[句”」\w]\s*)(?:和|跟|、)/).map((part) => findOne(part, mail, context));
  return {
    sentences: [...new Set(found.flatMap(({ sentences }) => sentences))],
    items: found.flatMap(({ items }) => items),
    problems: found.flatMap(({ problems }) => problems),
  };
}
function findOne(request: string, mail: Mail, { translate, trade, wishes = '' }: EditContext): Found {
  const all = bodyOf(mail).filter(Boolean);
  const words = wordsQuotedIn(request);
  const quoting = words ? all.filter((sentence) => contains(sentence, words)) : [];
  const place = partNamedIn(request, mail.body);
  if (!quoting.length && place && !UNWANTED.test(request))
    return { sentences: place, items: [], problems: place.length ? [] : [`正文只有 ${mail.body.length} 段`] };
  const items = quoting.length
    ? [words.replaceAll(/[.*+?^${}()|[\]\\]/g, String.raw`\$&`)]
    : itemsIn(request, trade);
  const topic = request.replaceAll(AROUND_SUBJECT, '');
  // Single letters of English words are in any sentence.
  const chinese = topic.replaceAll(/\P{sc=Han}/gu, '');
  const pairs = chinese.length === 1 ? [chinese] : pairsOf(chinese);
  // What he has called so before: "现货" in "说我们有现货500顶".
  const said = topic.length > 1 ? clausesOf(wishes).filter((clause) => clause.includes(topic)) : [];
  const claims = [topic, request.replace(/^把/, ''), ...said.map(contentOf)]
    .map((one) => claimInEnglish(one, trade))
    .concat(saidAbout(topic, trade, true));
  const subject = `Our ${nameOfOwn(trade)} `;
  const named = [
    ...FACTS.flatMap((fact) => (fact.words.test(request) ? fact.words : [])),
    ...items.map((item) => new RegExp(item)),
  ];
  const isAbout = (text: string) =>
    named.some((one) => one.test(text)) ||
    pairs.filter((pair) => text.includes(pair)).length > pairs.length / 2;
  const meant = (place ?? all).filter(
    (one) =>
      claims.includes(one.replace(/^(?:They|It) /, subject)) ||
      isAbout(one) ||
      isAbout(translate(one).replaceAll(' ', '')),
  );
  // "配件" are "spare parts".
  const alike = () => all.filter((one) => namedIn(request).some((question) => question.words?.test(one)));
  const found = [quoting, meant].find(({ length }) => length) ?? alike();
  const isOne = found.length > 1 && /(?:[这那一]|^[^两三几些]*)句/.test(request);
  // "价格那句" states the price.
  const stated = quoting.length ? [] : found.filter(factIn);
  if (found.length && (!isOne || stated.length === 1))
    return { sentences: isOne ? stated : found, items, problems: [] };
  const problem = found.length
    ? `${list(found)}：要改哪一句？可以说第几句`
    : `没有找到“${words || request}”。可以说第几句，或者把那句英文放在引号里`;
  return { sentences: [], items, problems: [problem] };
}

/** Patterns of what a request names, as lists and promises of mails call it: "price" for "价格". */
function itemsIn(request: string, trade: Trade): string[] {
  const city = cityIn(trade.facts.city ?? '');
  const isPlace = /在哪|在中国/.test(request) || (city && request.includes(city));
  const names = QUESTION_NAMES.filter(
    ([, chinese]) =>
      request.includes(chinese) || FACTS.some(({ name, words }) => name === chinese && words.test(request)),
  );
  const numbers = request.match(/(?<![\d第])\d[\d.,]*(?=\s*(?![句段封家])\p{sc=Han})/gu) ?? [];
  return [
    // With its unit, if the other item has one too: "80 mesh and 200 mesh", "80 and 200 mesh".
    ...numbers.map(
      (one) => String.raw`\b${one}(?:(?<=\d [a-z]+ and ${one}) [a-z]+| [a-z]+(?= and \d))?(?![\d.,]\d)`,
    ),
    ...names.map(([english]) => String.raw`\b${english}s?\b(?! list)`),
    ...(isPlace ? [`(?:based )?(?:from|in) ${cityOf(trade)}`] : []),
  ];
}

function withoutItem(sentence: string, item: string): string {
  const words = `(?:,|(?<! is)(?= (?:per|from|in|based|for|with|within)\\b)) ${item}(?=[.,?!]| and )`;
  const shorter = sentence.replace(new RegExp(words), '');
  // Other words of the user's may be no item of a list: "Our noodles are gluten-free, and …".
  const isNamed = /^(?:\\b|[A-Z])/.test(item) || sentence.includes(` and ${item}`);
  if (shorter !== sentence || !isNamed) return shorter;
  const rest = sentence.replace(new RegExp(` and ${item}(?![\\w-])`), '');
  if (rest !== sentence) return rest.replace(/^([^,]*), ((?:(?!,| and ).)*)$/, '$1 and $2');
  return sentence.replace(new RegExp(`\\b${item}(?:,| and) `), '');
}
/** Takes items out of a list, or words that a sentence can do without: "per model". '' if it says nothing else. */
export function withoutItems(sentence: string, items: readonly string[]): string {
  const rest = items.reduce(withoutItem, sentence);
  return rest === sentence || items.some((item) => new RegExp(item).test(rest)) ? '' : rest;
}

/** Deletes whole sentences, or only what the request names if a sentence has more to say. */
export function deletePart(mail: Mail, clause: string, context: EditContext): MailEdit {
  const { sentences, items, problems } = findSentences(clause, mail, context);
  const subject = clause.replaceAll(AROUND_SUBJECT, '');
  if (!sentences.length && subject && !/[“第]/.test(clause)) return refuse(`邮件里本来就没有写${subject}`);
  if (!sentences.length) return refuse(`“${clause}”没有做：${problems.join('；')}`);
  // "别用 supplier 这个词" wants other words.
  if (/[词字]/.test(clause)) return refuse(`“${clause}”：要换成什么词？可以说“把“supplier”改成“factory””`);
  const shortened = (sentence: string) => (/[句段]/.test(clause) ? '' : withoutItems(sentence, items));
  const after = changeSentences(mail, (one) => (sentences.includes(one) ? shortened(one) : one));
  if (!after.body.length) return refuse('删掉以后正文就空了，没有删');
  const [removed, kept] = [sentences.filter((one) => !shortened(one)), sentences.filter(shortened)];
  const changes = kept.map((one) => `${beginningOf(one)}改成“${shortened(one)}”`);
  return {
    mail: after,
    notes: [...(removed.length ? [`删掉${list(removed)}`] : []), ...changes, ...problems],
  };
}
