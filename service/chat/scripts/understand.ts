import { quoteEnglish } from '../../edit-requests/read-request';
import { findMarkets, withoutPlaces } from '../../prospects/markets';
import { namesPerson } from '../../trade/names-in-english';
import { goodsAtEnd, translateGoods } from '../../trade/words';
import { ENTRIES } from '../knowledge/entries';
import { Examples, withoutDetails } from '../knowledge/similarity';
import { customersIn, divide, SEEKS, TELLS_GOODS } from './customers';
import {
  clausesIn,
  evidenceIn,
  isStatement,
  QUESTION,
  commasForBlanks,
  isOwnTerm,
  TELLS_BUYER,
} from './evidence';
import { findNamedGoods } from './named-goods';
import { wordingOf } from './wordings';

const areas = new Map(ENTRIES.map(({ name, area }) => [name, area]));
/** The file of `knowledge/` that tells about a meaning. */
export const areaOf = (meaning = ''): string => areas.get(meaning) ?? '';
/** Whether a meaning is work that a user can request. */
export const isWish = (meaning?: string): boolean => areaOf(meaning) === 'work';
/** Whether a meaning is a question about trade or about this program. */
export const isTopic = (meaning?: string): boolean => !/^(?:work|talk|mails|)$/.test(areaOf(meaning));

/** Entries of `knowledge/talk.md` whose answers depend on the chat or on the user's data. */
export const INTRODUCTION = '我们公司的情况';
export const OWN_DATA = '企业档案写了什么';
export const FOUND_COMPANIES = '刚才找到的公司';
export const FOLLOW_UP = '追问刚才的事';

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
  /** How much the text resembles known sentences. */
  score: number;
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
function shorten(all: string): string {
  // "写封新年问候，顺便说我们二月放假" asks for a greeting.
  const text = all.replace(/(?<=.{6})[，,\s]顺便.*/s, '');
  return text.length > MAX_LENGTH ? `${text.slice(0, MAX_LENGTH / 2)} ${text.slice(-MAX_LENGTH / 2)}` : text;
}

let examples: Examples | undefined;
const getExamples = () => (examples ??= new Examples(ENTRIES));

/** How well a text without its details fits each entry. */
export function rateEntries(text: string): Float64Array {
  const sentences = getExamples().rateSentences(text);
  return getExamples()
    .rateEntries(text)
    .map((score, entry) => score + sentences[entry]!);
}

function compare(text: string, hasMail: boolean): Understanding {
  const all = getExamples();
  const exact = all.entryWith(withoutDetails(text));
  const plain = withoutDetails(shorten(text));
  const named = plain.includes('○') ? '' : findNamedGoods(plain);
  // In a known sentence, only goods of the dictionary count.
  const goods = exact && !goodsAtEnd(named) ? '' : named;
  const scores = rateEntries(plain);
  // The examples have ○ for most goods, but name some.
  const scoresWithoutName = goods ? rateEntries(plain.replace(goods, '○')) : scores;
  const evidence = evidenceIn(text, hasMail);
  const scoreOf = (at: number) =>
    Math.max(scores[at]!, scoresWithoutName[at]!) + (evidence[ENTRIES[at]!.name] ?? 0);
  const ranked = ENTRIES.map((entry, at) => ({
    entry,
    score: entry === exact ? CERTAIN : scoreOf(at),
  }))
    .toSorted((one, other) => other.score - one.score)
    .slice(0, MAX_MEANINGS);
  const [first, second] = ranked;
  return {
    meanings: ranked.filter(({ score }) => score > first!.score - FAR).map(({ entry }) => entry.name),
    isUnclear: first!.score - second!.score < CLOSE,
    isGuess: first!.score < GUESS,
    score: first!.score,
    goods,
    introduces: ranked[0]!.entry.name === INTRODUCTION,
  };
}

const GREETING = wordingOf('greeting');

/** Understands a text that only tells facts about the user and his company. */
function introductionIn(typed: string, hasMail: boolean): Understanding | undefined {
  const all = getExamples();
  const text = commasForBlanks(typed.replace(GREETING, ''));
  // After a mail, these change it.
  const tellsBuyer = TELLS_BUYER.test(text);
  if ((isOwnTerm(text) && !tellsBuyer) || (clausesIn(text).every(namesPerson) && !QUESTION.test(text)))
    return hasMail
      ? undefined
      : { meanings: [INTRODUCTION], isUnclear: false, goods: '', introduces: true, score: CERTAIN };
  if (tellsBuyer || !isStatement(text) || all.entryWith(withoutDetails(text))) return undefined;
  const goods = findNamedGoods(withoutDetails(text));
  return { meanings: [INTRODUCTION], isUnclear: false, goods, introduces: true, score: CERTAIN };
}

/** The part of a text that asks for something. */
export const requestIn = (text: string): string =>
  (understand(text).introduces && divide(text).request) || text;

/** The goods in what the user says of himself: "我们小厂做锅的", "木门厂". */
function ownGoods(own: string): string {
  const [first = ''] = own.split('，');
  const rest = first.replace(TELLS_GOODS, '').replace(/(?:工?厂家?|的|公司|出口|批发|供应商)+$/, '');
  return findNamedGoods(withoutDetails(own)) || (translateGoods(rest) ? rest : goodsAtEnd(rest));
}

/** No wish for customers: "找德国的货代", "德国客户怎么找". */
const SERVICES = /怎么|什么|多少钱|货代|机构|翻译|律师|认证|检测|清关|海外仓|银行/;
/** Understands a search that also tells what the user sells: "硅溶胶，找印度做精密铸造的客户". */
function searchIn(text: string): Understanding | undefined {
  const { own, request } = divide(text);
  const customers = customersIn(request);
  // "做地毯，阿联酋清真寺", but not "做玩具，德国的超市要我们打样"
  const seeks = SEEKS.test(request)
    ? customers || /找.*(?:客户|买家)/.test(request)
    : withoutPlaces(request.split('，')[0]!).replace(customers, '').trim().length < 4;
  if (!own || !seeks || !findMarkets(request).length || SERVICES.test(request)) return undefined;
  const goods = ownGoods(own);
  return goods
    ? { meanings: ['buyers'], isUnclear: false, goods, introduces: true, score: CERTAIN }
    : undefined;
}

/** Understands what follows a greeting or statement, with the goods of the latter: "我们做折叠椅，出口德国要什么认证". */
function requestAfter(text: string, hasMail: boolean): Understanding | undefined {
  const [, first = '', rest = ''] = /^([^，。！？,!?\n]+)[，。！？,!?\s]+(.{3,})$/su.exec(text) ?? [];
  const { own, request: search } = divide(text);
  const [before, after] = own && search ? [own, search] : [first, rest];
  const start = after && [before, first].map((words) => understand(words)).find(isOpening);
  if (!start) return undefined;
  const request = understand(after, hasMail);
  const asks = /了解/.test(after) || QUESTION.test(after);
  const [meaning = ''] = request.meanings;
  const goods = findNamedGoods(withoutDetails(text));
  // "工厂在宁波，有十几年了"
  if (request.isUnclear && start.introduces && !asks && !TELLS_BUYER.test(text))
    return { ...start, isGuess: false, goods };
  if (!isWish(meaning) && (!asks || meaning === INTRODUCTION)) return undefined;
  const introduces = start.introduces && meaning === 'buyers';
  return {
    ...request,
    ...(introduces ? { meanings: [meaning], isUnclear: false, isGuess: false } : {}),
    goods,
    introduces,
  };
}
const isOpening = ({ meanings: [meaning = ''] }: Understanding): boolean =>
  [INTRODUCTION, '打个招呼', '有事想请教'].includes(meaning);

/** Understands a long text that resembles no sentence by its question: "走小柜，第一次合作，定金收多少". */
function compareParts(text: string, hasMail: boolean): Understanding {
  const whole = compare(text, hasMail);
  const questions = whole.isGuess ? clausesIn(text).filter((one) => one !== text && QUESTION.test(one)) : [];
  const clear = questions.map((one) => understand(one, hasMail)).find(({ isGuess }) => !isGuess);
  return clear ? { ...clear, goods: whole.goods } : whole;
}

/** Texts are read again with each answer. */
const understood = new Map<string, Understanding>();
const MAX_UNDERSTOOD = 5000;

/** Understands a text as the entries whose sentences it resembles most. `hasMail` tells whether the chat has shown a mail. */
export function understand(text: string, hasMail = false): Understanding {
  const key = `${hasMail} ${text}`;
  const known = understood.get(key);
  if (known) return known;
  const plain = text.replace(GREETING, '');
  // The subject of a sentence for a mail does not matter: "加上：We ship every Friday."
  const request = quoteEnglish(plain).replaceAll(/“[^”]*”/g, ' ');
  const isMixed = hasMail && request !== plain && /\p{sc=Han}/u.test(request);
  const change = isMixed ? compare(request, hasMail) : undefined;
  const result =
    change?.meanings[0] === 'plan'
      ? change
      : (searchIn(plain) ??
        introductionIn(text, hasMail) ??
        requestAfter(plain, hasMail) ??
        compareParts(plain, hasMail));
  if (understood.size > MAX_UNDERSTOOD) understood.clear();
  understood.set(key, result);
  return result;
}
