import { beginningOf, replaceWords } from '../../edit-requests/read-request';
import type { Trade } from '../../trade/example';
import { cityIn } from '../../trade/places';
import { cityOf } from '../../trade/sentences';
import { QUESTION_NAMES } from './buyer-questions';
import { FACTS, isFact } from './facts';
import { bodyOf, changeSentences, refuse } from './mail-edit';
import type { EditContext, Mail, MailEdit } from './mail-edit';
import { partNamedIn } from './mail-paragraphs';

/** "别提", "不要问". */
const UNWANTED = '(?:别|不要?|不用)再?(?:[写提说放问讲用]|出现)';
/** Words around the subject in "把关于认证的那句删掉". */
const AROUND_SUBJECT = new RegExp(
  `最后|后面|开头|[结末]尾|正文|关于|有关|提到|我们|(?:的|那|这|些)*[一两三]?[句段种个些]话?|的?(?:内容|部分|信息)|删[掉除]?|[去拿]掉|${UNWANTED}?|不要|换个?(?:说法|掉)?|重写|里面?|[把先再也都了吧在的\\s]`,
  'g',
);
const QUOTED_OR_LATIN = /[「“『"][^」”』"]+[」”』"]|[\w$][^\p{sc=Han}「“『"，。；！？、]*/gu;
/** The English words that a request quotes from the mail: "per model那句", "“A.”和“B.”". */
const wordsQuotedIn = (request: string): string[] =>
  (request.match(QUOTED_OR_LATIN) ?? [])
    .map((words) => words.replaceAll(/^[「“『"]|[」”』"]$/g, '').trim())
    .filter((words) => /[A-Za-z]/.test(words));
const contains = (sentence: string, words: string): boolean =>
  words.includes(sentence) || replaceWords(sentence.toLowerCase(), words.toLowerCase(), '').count > 0;

const pairsOf = (text: string): string[] => Array.from(text.slice(1), (sign, at) => text.charAt(at) + sign);
const list = (sentences: readonly string[]): string => sentences.map(beginningOf).join('、');

interface Found {
  sentences: string[];
  /** Patterns of what the request names in them. */
  items: string[];
  /** What was not found, or is unclear. */
  problem?: string;
}
/** The sentences that a request means: those with the words that it quotes, at the place that it names, or about its subject. */
export function findSentences(request: string, mail: Mail, { translate, trade }: EditContext): Found {
  const all = bodyOf(mail).filter(Boolean);
  const quoted = wordsQuotedIn(request);
  const quoting = all.filter((sentence) => quoted.some((words) => contains(sentence, words)));
  const missing = quoted.filter((words) => !quoting.some((sentence) => contains(sentence, words)));
  const place = partNamedIn(request, mail.body);
  if (!quoting.length && place && !new RegExp(UNWANTED).test(request))
    return {
      sentences: place,
      items: [],
      ...(place.length ? {} : { problem: `正文只有 ${mail.body.length} 段` }),
    };
  const items = quoting.length
    ? quoted.map((words) => words.replaceAll(/[.*+?^${}()|[\]\\]/g, String.raw`\$&`))
    : itemsIn(request, trade);
  const facts = FACTS.filter(({ words }) => words.test(request));
  const subject = pairsOf(request.replaceAll(AROUND_SUBJECT, ''));
  const isAbout = (text: string) =>
    [...facts.map(({ words }) => words), ...items.map((item) => new RegExp(item))].some((words) =>
      words.test(text),
    ) || subject.filter((pair) => text.includes(pair)).length > subject.length / 2;
  const found = quoting.length
    ? quoting
    : (place ?? all).filter((one) => isAbout(one) || isAbout(translate(one).replaceAll(' ', '')));
  const isOne = /(?:[这那一]|^[^两三几些]*)句/.test(request) && quoted.length < 2;
  // "价格那句" states the price.
  const stated = isOne && !quoting.length ? found.filter(isFact) : [];
  const sentences = stated.length ? stated : found;
  if (isOne && sentences.length > 1)
    return { sentences: [], items, problem: `可能是${list(sentences)}。要改哪一句？可以说第几句` };
  const problem = found.length
    ? missing.length && `邮件里没有找到${list(missing)}`
    : '没有找到这句话。可以说第几句，或者把那句英文放在引号里';
  return { sentences, items, ...(problem ? { problem } : {}) };
}

/** Patterns of what a request names, as lists and promises of mails call it: "price" for "价格". */
function itemsIn(request: string, trade: Trade): string[] {
  const city = cityIn(trade.facts.city ?? '');
  const isPlace = /在哪|在中国/.test(request) || (city && request.includes(city));
  const names = QUESTION_NAMES.filter(
    ([, chinese]) =>
      request.includes(chinese) || FACTS.some(({ name, words }) => name === chinese && words.test(request)),
  );
  return [
    ...names.map(([english]) => String.raw`\b${english}s?\b(?! list)`),
    ...(isPlace ? [`(?:based )?(?:from|in) ${cityOf(trade)}`] : []),
  ];
}

function withoutItem(sentence: string, item: string): string {
  const rest = sentence.replace(new RegExp(` and ${item}(?![\\w-])`), '');
  if (rest !== sentence) return rest.replace(/^([^,]*), ((?:(?!,| and ).)*)$/, '$1 and $2');
  const words = `\\b${item}(?:,| and) |(?:,|(?<! is)(?= (?:per|from|in|based|for|with|within)\\b)) ${item}(?=[.,?!]| and )`;
  return sentence.replace(new RegExp(words), '');
}
/** Takes items out of a list, or words that a sentence can do without: "per model". '' if it says nothing else. */
export function withoutItems(sentence: string, items: readonly string[]): string {
  const rest = items.reduce(withoutItem, sentence);
  return rest === sentence || items.some((item) => new RegExp(item).test(rest)) ? '' : rest;
}

/** Deletes whole sentences, or only what the request names if a sentence has more to say. */
export function deletePart(mail: Mail, clause: string, context: EditContext): MailEdit {
  const { sentences, items, problem } = findSentences(clause, mail, context);
  if (!sentences.length) return refuse(`“${clause}”没有做：${problem}`);
  const shortened = (sentence: string) => (/[句段]/.test(clause) ? '' : withoutItems(sentence, items));
  const after = changeSentences(mail, (one) => (sentences.includes(one) ? shortened(one) : one));
  if (!after.body.length) return refuse('删掉以后正文就空了，没有删');
  const [removed, kept] = [sentences.filter((one) => !shortened(one)), sentences.filter(shortened)];
  const notes = [
    ...(removed.length ? [`删掉${list(removed)}`] : []),
    ...kept.map((one) => `${beginningOf(one)}改成“${shortened(one)}”`),
    ...(problem ? [problem] : []),
  ];
  return { mail: after, notes };
}
