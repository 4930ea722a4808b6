import { clausesOf } from '../../edit-requests/read-request';
import { claimInEnglish, readClaims } from '../../trade/claims';
import { ownClauses, RECEIVED_MAIL } from '../../trade/company-facts';
import type { Trade } from '../../trade/example';
import { isLatin, listInEnglish } from '../../trade/goods';
import lines from './buyer-questions.txt?raw';
import { FACTS, factInEnglish, termsIn } from './facts';
import type { Sentence } from './sentence';

/** What a buyer wants to know or to have. */
export interface Question {
  /** Matches also what answers it. */
  words?: RegExp;
  /** "price", "send our catalogue", or the sentence that says yes: "We can print your logo."; '' if there is no English for it. */
  english: string;
  /** Its name, or the buyer's words. */
  chinese: string;
  /** The buyer's words, if they ask for nothing else. */
  asked?: string;
}
const QUESTIONS = lines
  .trim()
  .split('\n')
  .map((line) => line.split('\t'))
  .map(([words = '', english = '', chinese = '']) => ({ words: new RegExp(words, 'i'), english, chinese }));

/** The names of what buyers ask for. */
export const QUESTION_NAMES: readonly Sentence[] = QUESTIONS.map(({ english, chinese }) => [
  english.replace(/^send |\.$/g, '').toLowerCase(),
  chinese,
]);

/** The questions that a sentence contains. */
function namedIn(sentence: string): Question[] {
  let rest = sentence;
  return QUESTIONS.filter(({ words }) => {
    const isNamed = words.test(rest);
    // "报价单" is no "报价".
    rest = rest.replace(words, ' ');
    return isNamed;
  });
}

/** The sentences of a mail in which the buyer asks for something. */
const sentencesOf = (mail: string): string[] =>
  mail
    // "We pay against documents. Is that possible?" is one question.
    .replaceAll(/\.\s+(?=Is (?:that|this|it)\b)/g, ', ')
    .split(/(?<=[.?!])\s+|\n+|,? and (?=(?:do|does|can|could|is|are|what|how|which|when|where|will)\b)/)
    .filter((sentence) =>
      /\?|\b(?:please|need|like|let me know|send|quote|tell|do you|can you|what|how|which|when)\b/i.test(
        sentence,
      ),
    );
const isQuestion = (sentence: string): boolean =>
  /[?？吗]|(.)[不没]\1|是否|可否|什么|哪|怎么|多/.test(sentence);
/** The sentence that says yes to "能不能激光刻字"; '' if there is no English for it. */
function yesTo(question: string, trade: Trade): string {
  if (!/吗|(.)[不没]\1|[是可能]否/.test(question)) return '';
  const statement = question
    .replace(/能不能|可不可以|可否|能否|是否可以/, '可以')
    .replace(/(.)[不没]\1/, '$1')
    .replace(/[吗?？]+$/, '');
  // "盘子可以进洗碗机"
  const english =
    claimInEnglish(statement, trade) ?? claimInEnglish(statement.replace(/^.{1,3}(?=可以)/, ''), trade);
  return english && !/\?$|^(?:Please|I|Thank)\b/.test(english) ? english : '';
}

/** Reads what a buyer asks in his mail, or according to the user: "他问能不能贴牌，价格多少". */
export function questionsIn(text: string, trade: Trade): Question[] {
  const [mail = ''] = RECEIVED_MAIL.exec(text) ?? [];
  const own = ownClauses(text);
  let isList = false;
  const questions = clausesOf(text.replace(mail, ''))
    .filter((clause) => !own.includes(clause))
    .flatMap((clause) => clause.split('、'))
    .concat(sentencesOf(mail))
    .flatMap((sentence): Question[] => {
      // "他问价格，包装", but not "他要报价，五层瓦楞" or "他同意价格".
      isList = sentence.includes('问') || (isList && !/[说嫌要]|觉得/.test(sentence));
      const asks = isList || isQuestion(sentence) || /^(?:please|kindly)/i.test(sentence);
      if (!asks && !isLatin(sentence) && !/[要看](?!求)/.test(sentence)) return [];
      const asked = sentence.replace(/^.*?[：:]/, '').replace(/^.*?问(?:一?下)?/, '');
      const named = namedIn(sentence);
      if (named.length) return named.length > 1 ? named : named.map((one) => ({ ...one, asked }));
      return asks && asked ? [{ english: yesTo(asked, trade), chinese: asked, asked }] : [];
    });
  return questions.filter(
    ({ chinese }, at) => questions.findIndex((other) => other.chinese === chinese) === at,
  );
}

const isDecision = ({ english }: Question): boolean => english.endsWith('.');
/** An answer to the only question that needs a decision, or with "都" to all. */
const DECISION =
  /^(?:回他|告诉他|说)?都?(?:(?:可以|能|行|没问题|有|好|欢迎|当然)(?:接受|可以|[^\d费])?[的啊]?|不行|不可以|不能|做不了)$/;

/** Words that are in any question. */
const COMMON = /能不能|可不可以|可以|有没有|多少|多久|怎么|什么|[他她你我]们|[想还]?知道|时候|一[个下]/g;
/** Whether a clause of the user's is about a question: "破损包赔" about "破损怎么赔". */
const isAbout = (clause: string, { words, asked = '' }: Question): boolean =>
  words?.test(clause) ||
  Array.from(asked.replaceAll(COMMON, ' ').matchAll(/(?=(\p{sc=Han}{2}))/gu)).some(([, pair]) =>
    clause.includes(pair!),
  );

/** The answer in a clause that has no English: "目录附上", "可以用他的包装", "不能贴牌". */
function decide(clause: string, { english }: Question): string {
  if (!english.endsWith('.'))
    return english && /附/.test(clause)
      ? `Please find ${english.replace(/^send |^/, (send) => (send ? '' : 'the ')).replace(/price$/, 'price list')} attached.`
      : '';
  // Not with a condition: "一年 10 个柜可以给独家", "培训只有英语的".
  if (/[\d只但要需先]/.test(clause) || !/可以|[能有行]|没问题|接受|OK/i.test(clause)) return '';
  if (!/[不没]/.test(clause) || clause.includes('没问题')) return english;
  return english.startsWith('We can ') ? english.replace('We can', 'Unfortunately, we cannot') : '';
}

/** Answers a buyer's questions with what the user says or has said before. */
export function answerQuestions(questions: readonly Question[], text: string, trade: Trade) {
  const own = ownClauses(text);
  // Prices and discounts are for one buyer.
  const earlier = trade.statements.filter((clause) => !own.includes(clause) && !/[%折惠宜美]/.test(clause));
  const claims = [...readClaims(own, trade), ...readClaims(earlier, trade)];
  const used = new Set<string>();
  const known = questions.map((question) => {
    const fact = FACTS.find(({ name }) => name === question.chinese);
    const stated = fact && factInEnglish(fact, trade);
    if (stated) return { question, answers: [stated] };
    const answers = claims.flatMap(({ clause, english }) => {
      if (english !== question.english && !isAbout(clause, question)) return [];
      const answer = english ?? decide(clause, question);
      if (answer || (question.english.startsWith('send ') && /[发寄给]/.test(clause))) used.add(clause);
      return answer || [];
    });
    return { question, answers };
  });
  const open = known.filter(({ answers }) => !answers.length);
  // Nothing tells which words of the user's answer a question in English.
  const others = claims.flatMap(({ clause, english }) =>
    english && own.includes(clause) && !used.has(clause) && !termsIn(clause).length ? english : [],
  );
  for (const { answers, question } of open)
    if (isLatin(question.asked ?? '')) answers.push(...others.splice(0, 1));
  const undecided = open.filter(({ question }) => isDecision(question));
  const decision = own.find((clause) => DECISION.test(clause)) ?? '';
  if (decision && (undecided.length < 2 || decision.includes('都'))) {
    used.add(decision);
    for (const { answers, question } of undecided) answers.push(decide(decision, question));
  }
  return {
    answers: known.flatMap(({ answers }) => answers).filter(Boolean),
    /** Questions without an answer. The reply asks where to send samples. */
    open: open.flatMap(({ question, answers }) =>
      answers.length || question.chinese === '样品' ? [] : question,
    ),
    /** What the user says besides. */
    rest: own.filter((clause) => !used.has(clause)),
  };
}

/** Promises the answers to open questions for later. */
export function promiseAnswers(open: readonly Question[]): string {
  const all = open.map(({ english }) => english);
  const terms = all.filter((one) => one && !/^send |\.$/.test(one));
  const sent = all.flatMap((one) => /^send (.+)/.exec(one)?.[1] ?? []);
  const decisions = all.flatMap(
    (one) => /(.+)\.$/.exec(one)?.[1]?.replace(/^./, (first) => first.toLowerCase()) ?? [],
  );
  const others = all.filter((one) => !one).length;
  return [
    terms.length && `confirm the ${listInEnglish(terms)}~`,
    sent.length && `send you ${listInEnglish(sent)}~`,
    decisions.length && `let you know~ whether ${decisions.join(' and whether ')}`,
    others && `answer your ${others < all.length ? 'other ' : ''}question${others > 1 ? 's' : ''}~`,
  ]
    .flatMap((promise) => promise || [])
    .map((promise, at) => {
      const words = promise.replace('~', at ? '' : ' shortly');
      return at > 1 ? `I will ${words} as well.` : `I will ${at ? 'also ' : ''}${words}.`;
    })
    .join(' ');
}
