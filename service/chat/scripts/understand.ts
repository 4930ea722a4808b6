import { quoteEnglish } from '../../edit-requests/read-request';
import { goodsAtEnd } from '../../trade/words';
import { ENTRIES } from '../knowledge/entries';
import { Examples, withoutDetails } from '../knowledge/similarity';
import { clausesIn, evidenceIn, isStatement, QUESTION, commasForBlanks, isOwnTerm } from './evidence';
import { findNamedGoods } from './named-goods';

/** Work that a user can request. Its sentences are in `knowledge/work.md`. */
export const WISHES = [
  'buyers',
  'contacts',
  'check',
  'customs',
  'analysis',
  'competitors',
  'risk',
  'rhythm',
  'compare',
  'report',
  'mail',
  'reply',
  'plan',
  'ask',
] as const;
export type Wish = (typeof WISHES)[number];
export const isWish = (meaning: unknown): meaning is Wish => WISHES.includes(meaning as Wish);

/** Entries of `knowledge/talk.md` whose answers depend on the chat or on the user's data. */
export const INTRODUCTION = '我们公司的情况';
export const OWN_DATA = '企业档案写了什么';
export const FOUND_COMPANIES = '刚才找到的公司';

interface Understanding {
  /** What the text may mean, as names of entries, the likeliest first. With a single one there is hardly any doubt. */
  meanings: string[];
  /** Several meanings are about as likely. */
  isUnclear: boolean;
  /** No known sentence resembles the text much. */
  isGuess?: boolean;
  /** The user's words for the goods; '' if the text names none, or has ○ in their place. */
  goods: string;
  /** The text tells something about the user's company, and at most asks for buyers. */
  introduces: boolean;
}

/** Meanings this far below the best one are left out. */
const FAR = 2;
/** If the second meaning is nearer to the best one, the best one is right in only half of the cases. */
const CLOSE = 0.8;
/** With a lower score, the best meaning is usually wrong. */
const GUESS = 6;
/** The score of an entry that has the very sentence. */
const CERTAIN = 100;
const MAX_MEANINGS = 4;
/** Longer texts, such as pasted mails, tell their wish at the beginning or at the end. */
const MAX_LENGTH = 160;
const shorten = (text: string): string =>
  text.length > MAX_LENGTH ? `${text.slice(0, MAX_LENGTH / 2)} ${text.slice(-MAX_LENGTH / 2)}` : text;

/** `withGoods` tells where goods stand in a sentence: it has all requests for work, but only those questions that name goods. */
let examples: { all: Examples; withGoods: Examples } | undefined;
const getExamples = () =>
  (examples ??= {
    // The answers contain other words of their subjects.
    all: new Examples(
      ENTRIES.map(({ questions, ...entry }) => ({
        ...entry,
        questions: [...questions, (entry.answer || entry.name).replaceAll('\n', ' ')],
      })),
    ),
    withGoods: new Examples(
      ENTRIES.map(({ name, questions, ...entry }) => ({
        ...entry,
        name,
        questions: isWish(name) ? questions : questions.filter((question) => question.includes('○')),
      })),
    ),
  });

function compare(text: string, hasMail: boolean): Understanding {
  const { all, withGoods } = getExamples();
  const exact = all.entryWith(withoutDetails(text));
  const plain = withoutDetails(shorten(text)).trim();
  const [start, end] = (plain.includes('○') ? undefined : findNamedGoods(plain, withGoods)) ?? [0, 0];
  // In a known sentence, only goods of the dictionary count.
  const [from, to] = exact && !goodsAtEnd(plain.slice(start, end)) ? [0, 0] : [start, end];
  const rate = (one: string) => {
    const sentences = all.rateSentences(one);
    return all.rateEntries(one).map((score, entry) => score + sentences[entry]!);
  };
  const scores = rate(plain);
  // The examples have ○ for most goods, but name some.
  const scoresWithoutName = to ? rate(`${plain.slice(0, from)}○${plain.slice(to)}`) : scores;
  const evidence = evidenceIn(text, hasMail);
  const scoreOf = (at: number) =>
    Math.max(scores[at]!, scoresWithoutName[at]!) + (evidence[ENTRIES[at]!.name] ?? 0);
  const ranked = ENTRIES.map((entry, at) => ({
    entry,
    score: entry.name === exact?.name ? CERTAIN : scoreOf(at),
  }))
    .toSorted((one, other) => other.score - one.score)
    .slice(0, MAX_MEANINGS);
  const [first, second] = ranked;
  return {
    meanings: ranked.filter(({ score }) => score > first!.score - FAR).map(({ entry }) => entry.name),
    isUnclear: first!.score - second!.score < CLOSE,
    isGuess: first!.score < GUESS,
    goods: plain.slice(from, to),
    introduces: ranked[0]!.entry.name === INTRODUCTION,
  };
}

/** The company before its goods: "我们是惠州的弦韵乐器厂，做尤克里里" means "我们做尤克里里". */
const COMPANY_BEFORE_GOODS =
  /(?<=我们?)(?:公司|工厂|厂)?(?:是|叫)[^，。！？,!?]*[厂司业商][，,\s]\s*(?=(?:主要|专门|专业|专|一直)?(?:做|生产|卖|经营))/u;
/** The end of a correction that says what is wrong: "不是水管" in "我们做的是水泵，不是水管". */
const DENIED = /(?<=[是做卖][^，。！？,!?]+)[，,]?\s*(?<!是)不是[^，。！？,!?]+$/u;
/** "我们不做砧板，做菜刀" means "我们做菜刀". */
const DENIED_FIRST = /不(?:做|卖|生产)[^，。！？,!?]+[，,]\s*(?=做|卖|生产)/u;
const GREETING = /^(?:[你您]好|在[吗么]|哈喽|hello\b|hi\b)[呀啊]?[，,。！!~?？\s]*(?=.{6})/iu;
const simplify = (text: string): string =>
  [GREETING, COMPANY_BEFORE_GOODS, DENIED_FIRST, DENIED].reduce(
    (words, denied) => words.replace(denied, ''),
    text,
  );

/** Terms, which name no goods of the user's: "五层纸箱包装". */
const TERMS =
  /^(?!我们|主要|专|[^可]*(?:做|生产)).*(?:[\d%]|包装|起订|级|付|料$|可以)|^我们(?!公司|工?厂|主).+是(?![做卖生]).+的$/;
/** "主要做……", "我司专业生产……" */
const OWN_GOODS =
  /^(?:我[们司厂家]?|咱们?|本?公司|工?厂|是)*(?:主[要营做]|专[业注门]|从事|做(?!工)|生产(?![周线能])|卖)/;
/** Understands a text that only tells facts about the user's company. */
function introductionIn(typed: string): Understanding | undefined {
  const { all, withGoods } = getExamples();
  const text = commasForBlanks(typed.replace(GREETING, ''));
  if (isOwnTerm(text)) return { meanings: [INTRODUCTION], isUnclear: false, goods: '', introduces: true };
  if (!isStatement(text) || all.entryWith(withoutDetails(text))) return undefined;
  const goods = [simplify(text), text]
    .flatMap((words) => {
      const clauses = clausesIn(words).filter((one) => !TERMS.test(one));
      const [first = ''] = clauses;
      return [
        clauses.find((one) => OWN_GOODS.test(one)) ?? '',
        goodsAtEnd(first) && first,
        clauses.join(' '),
      ];
    })
    .map((words) => words.slice(...(findNamedGoods(words, withGoods) ?? [0, 0])))
    .find(Boolean);
  return { meanings: [INTRODUCTION], isUnclear: false, goods: goods ?? '', introduces: true };
}

/** The wish for customers that follows an introduction: "我们做拉链，有 OEKO-TEX 认证，想开发德国客户". */
const WISH_AFTER =
  /^(.+?)[，。,；;！!\s]\s*([^，。,；;\s]*(?:想|帮|找|开[发拓]|拓展|进入|卖[到给]|有哪些|有(?=\S{0,3}[吗没])).+)$/su;
/** The part of a text that asks for something. */
export const requestIn = (text: string): string =>
  (understand(text).introduces && WISH_AFTER.exec(text)?.[2]) || text;

/** Understands what follows a greeting or statement, with the goods of the latter: "我们做拉链，找服装厂". */
function requestAfter(text: string, hasMail: boolean): Understanding | undefined {
  const [, first = '', rest = ''] = /^([^，。！？,!?\n]+)[，。！？,!?\s]+(.{3,})$/su.exec(text) ?? [];
  const [, before = first, search = rest] = WISH_AFTER.exec(text) ?? [];
  if (!rest && !search) return undefined;
  const start = [before, first || before].map((words) => understand(words)).find(isOpening);
  const request = start && understand(search, hasMail);
  if (!request) return undefined;
  const asks = /了解/.test(search) || QUESTION.test(search);
  const [meaning = ''] = request.meanings;
  // "工厂在宁波，有十几年了"
  if (request.isUnclear && start.introduces && !asks) return start;
  if (!isWish(meaning) && (!asks || meaning === INTRODUCTION)) return undefined;
  const introduces = start.introduces && meaning === 'buyers';
  return {
    ...request,
    ...(introduces ? { meanings: [meaning], isUnclear: false } : {}),
    goods: start.goods || request.goods,
    introduces,
  };
}
const isOpening = ({ meanings: [meaning = ''] }: Understanding): boolean =>
  [INTRODUCTION, '打个招呼', '有事想请教'].includes(meaning);

/** Texts are read again with each answer. */
const understood = new Map<string, Understanding>();
const MAX_UNDERSTOOD = 5000;

/** Understands a text as the entries whose sentences it resembles most. `hasMail` tells whether the chat has shown a mail. */
export function understand(text: string, hasMail = false): Understanding {
  const key = `${hasMail} ${text}`;
  const known = understood.get(key);
  if (known) return known;
  const plain = simplify(text);
  // The subject of a sentence for a mail does not matter: "加上：We ship every Friday."
  const request = quoteEnglish(plain).replaceAll(/“[^”]*”/g, ' ');
  const isMixed = hasMail && request !== plain && /\p{sc=Han}/u.test(request);
  const change = isMixed ? compare(request, hasMail) : undefined;
  const result =
    change?.meanings[0] === 'plan'
      ? change
      : ((hasMail && isOwnTerm(text) ? undefined : introductionIn(text)) ??
        requestAfter(plain, hasMail) ??
        compare(plain, hasMail));
  if (understood.size > MAX_UNDERSTOOD) understood.clear();
  understood.set(key, result);
  return result;
}
