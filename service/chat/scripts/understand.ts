import { findMarkets, withoutPlaces } from '../../prospects/markets';
import { goodsAtEnd, translateGoods } from '../../trade/words';
import { ENTRIES } from '../knowledge/entries';
import { Examples, withoutDetails } from '../knowledge/similarity';
import { customersIn, divide, SEEKS } from './customers';
import { evidenceIn, INTRODUCTION, QUESTION } from './evidence';
import { findNamedGoods } from './named-goods';
import { says, wordingOf } from './wordings';

const areas = new Map(ENTRIES.map(({ name, area }) => [name, area]));
/** The file of `knowledge/` that tells about a meaning. */
export const areaOf = (meaning = ''): string => areas.get(meaning) ?? '';
/** Whether a meaning is work that a user can request. */
export const isWish = (meaning?: string): boolean => areaOf(meaning) === 'work';
/** Whether a meaning is a question about trade or about this program. */
export const isTopic = (meaning?: string): boolean => !/^(?:work|talk|mails|)$/.test(areaOf(meaning));

/** Entries of `knowledge/talk.md` whose answers depend on the chat or on the user's data. */
export const OWN_DATA = '企业档案写了什么';
export const FOUND_COMPANIES = '刚才找到的公司';
export const FOLLOW_UP = '追问刚才的事';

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
export const getExamples = (): Examples => (examples ??= new Examples(ENTRIES));

function compare(text: string, hasMail: boolean) {
  const all = getExamples();
  const known = all.entryWith(text);
  const plain = withoutDetails(shorten(text));
  const named = plain.includes('○') ? '' : findNamedGoods(plain);
  // In a known sentence, only goods of the dictionary count.
  const goods = known && !goodsAtEnd(named) ? '' : named;
  // The examples have ○ for most goods, but name some.
  const withoutName = plain.replace(goods || '○', '○');
  const exact = known ?? all.entryWith(text.replace(goods || '○', '○'));
  const scores = all.rate(plain);
  const scoresWithoutName = goods ? all.rate(withoutName) : scores;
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
    /** What the text may mean, as names of entries, the likeliest first. With a single one there is hardly any doubt. */
    meanings: ranked.filter(({ score }) => score > first!.score - FAR).map(({ entry }) => entry.name),
    /** Several meanings are about as likely. */
    isUnclear: first!.score - second!.score < CLOSE,
    /** No known sentence resembles the text much. */
    isGuess: first!.score < GUESS,
    /** How much the text resembles known sentences. */
    score: first!.score,
    /** The text is one of the questions in `knowledge/`. */
    isKnown: first!.score === CERTAIN && isTopic(first!.entry.name),
    /** The user's words for the goods; '' if the text names none, or has ○ in their place. */
    goods,
    /** The text tells something about the user's company, and at most asks for buyers. */
    introduces: first!.entry.name === INTRODUCTION,
  };
}
type Understanding = ReturnType<typeof compare>;

const GREETING = wordingOf('greeting');

/** The part of a text that asks for something; '' if it only tells about the user's company. */
export const requestIn = (text: string): string =>
  understand(text).introduces ? divide(text).request : text;

/** The goods in what the user says of himself: "我们小厂做锅的", "木门厂". */
function ownGoods(own: string): string {
  const [first = ''] = own.split('，');
  const rest = first
    .replace(/^我们?.{0,3}(?:做|卖|供|生产)/, '')
    .replace(/(?:工?厂家?|的|公司|出口|批发|供应商)+$/, '');
  return findNamedGoods(withoutDetails(own)) || (translateGoods(rest) ? rest : goodsAtEnd(rest));
}

/** Understands a search that also tells what the user sells: "硅溶胶，找印度做精密铸造的客户". */
function searchIn(text: string): Understanding | undefined {
  const { own, request } = divide(text);
  const customers = customersIn(request);
  const seeks =
    SEEKS.test(request) && (customers || /(?:[找搜]|只要|开发|拓展).*(?:客户|买家|市场|公司)/.test(request));
  // "做地毯，阿联酋清真寺", "想卖到波兰", but not "做玩具，德国的超市要我们打样"
  const rest = withoutPlaces(request.split('，')[0]!).replace(customers, '').replace(SEEKS, '').trim();
  const namesPlace = findMarkets(request).length && rest.length < 5 && !QUESTION.test(rest);
  const clauses = request.split('，');
  const at = clauses.findLastIndex((clause) => SEEKS.test(clause));
  // "想开发德国的油缸厂，你能帮上什么", but not "想开发南美，先从哪个国家入手"
  const sought = clauses.slice(at, customers ? at + 1 || undefined : undefined).join('，');
  const isOther = QUESTION.test(own) || /写[个封份]/.test(own) || says('no customers', sought);
  if (!own || !(seeks || namesPlace) || isOther) return undefined;
  const goods = ownGoods(own);
  const certain = { isUnclear: false, isGuess: false, isKnown: false, score: CERTAIN };
  return goods ? { ...certain, meanings: ['buyers'], goods, introduces: true } : undefined;
}

/** Understands a text as the question at its end if the rest only introduces the user's company: "我们做雨伞的，有BSCI，英国市场怎么样". */
function questionAfter(text: string, told: Understanding): Understanding {
  const question = text.split(/[，。；！,;!\s]+/).findLast((clause) => clause.length > 3) ?? text;
  const asked = told.introduces && question !== text && QUESTION.test(question) && compare(question, false);
  return asked && !asked.isGuess ? { ...asked, goods: told.goods || asked.goods, introduces: true } : told;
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
  const result = searchIn(plain) ?? questionAfter(plain, compare(plain, hasMail));
  if (understood.size > MAX_UNDERSTOOD) understood.clear();
  understood.set(key, result);
  return result;
}
