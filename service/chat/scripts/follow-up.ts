import { findMarkets, withoutPlaces } from '../../prospects/markets';
import { ENTRIES } from '../knowledge/entries';
import { withoutDetails } from '../knowledge/similarity';
import { QUESTION } from './evidence';
import { wordingOf } from './wordings';
import { areaOf, FOLLOW_UP, FOUND_COMPANIES, getExamples, isTopic, isWish, understand } from './understand';

/** A question that only makes sense after another. */
export interface FollowUp {
  /** The question in full: "空运要多久" for "空运呢" after "海运要多久", else the one before it. */
  text: string;
  /** The entry that answers it. */
  topic: string;
}

/** Longer questions say themselves what they are about. */
const MAX_LENGTH = 14;
const OTHER_SUBJECT = wordingOf('other subject');

/** Asks the same about another subject: "空运要多久" after "海运要多久", "什么是CIF" after "什么是FOB". */
function askAgain(before: string, subject: string): string {
  const others = before.replace(/\w{2,}/, subject);
  if (/\w{2}/.test(subject) && others !== before) return others;
  return subject + before.slice(Math.max(before.search(QUESTION), 0));
}

const isOnProgram = (name: string): boolean => areaOf(name) === 'program';

const rate = (text: string): Float64Array => getExamples().rate(withoutDetails(text));
/** The least score of an answer to a question. */
const CLEAR = 15;
/** Entries with more points for the question before tell about the same matter. */
const NEAR = 5;
/** What tells more about a further question than `last` does: "产地证要多少钱" for "多少钱" after "原产地证怎么办". */
function findRelated(text: string, before: string, last: string) {
  const [asked, context] = [rate(text), rate(before)];
  const least = Math.max(4.5, asked[ENTRIES.findIndex(({ name }) => name === last)]!);
  const markets = findMarkets(before + text);
  const isLong = text.replace(QUESTION, '').length > 2;
  return ENTRIES.map(({ name }, at) => ({
    name,
    fit: asked[at]!,
    near: context[at]! + (isOnProgram(name) ? NEAR : 0),
  }))
    .filter(({ fit, near }) => fit > least && (near > NEAR ? fit + near > CLEAR : isLong && fit > CLEAR))
    .filter(({ name }) => isTopic(name) && isOnProgram(name) === isOnProgram(last))
    .filter(({ name }) => findMarkets(name).every((one) => markets.includes(one)))
    .toSorted((one, other) => 1.5 * (other.fit - one.fit) + other.near - one.near)[0];
}

/** Reads a text as a further question after `before`; undefined if it is none. */
export function readFollowUp(text: string, before = '', hasMail = false): FollowUp | undefined {
  const { meanings, isGuess } = understand(text, hasMail);
  const [meaning = ''] = meanings;
  const [last = ''] = before ? understand(before).meanings : [];
  if (text.length > MAX_LENGTH || !isTopic(last) || meaning === FOUND_COMPANIES) return undefined;
  const [, subject = ''] = OTHER_SUBJECT.exec(text) ?? [];
  // "谢谢", "短一点", but not "风险大吗"
  const isOther = !isTopic(meaning) && meaning !== FOLLOW_UP && !(isWish(meaning) && QUESTION.test(text));
  if (isOther && !isGuess && !/呢[?？]?$/.test(text)) return undefined;
  if (findMarkets(subject).length && withoutPlaces(before) !== before)
    return { text: withoutPlaces(before, subject), topic: last };
  const related = findRelated(subject ? askAgain(before, subject) : text, before, last);
  if (related?.name === meaning)
    return related.near > NEAR
      ? { text: `${before.replace(/.*，/s, '')}，${text}`, topic: meaning }
      : undefined;
  return { text: subject + before, topic: related?.name ?? last };
}
