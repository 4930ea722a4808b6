import { clausesOf } from '../../edit-requests/read-request';
import { claimInEnglish, readClaims } from '../../trade/claims';
import { ownClauses, RECEIVED_MAIL } from '../../trade/company-facts';
import type { Trade } from '../../trade/example';
import { isLatin, listInEnglish } from '../../trade/goods';
import lines from './buyer-questions.txt?raw';
import { FACTS, factInEnglish, termsIn } from './facts';
import { fill, type Sentence } from './sentence';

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

/** What a reply promises for later. */
const PROMISES: readonly Sentence[] = [
  ['confirm the {words}', '确认{words}'],
  ['send you {words}', '把{words}发给你'],
  ['let you know whether {words}', '答复是否可以：{words}'],
  ['answer your {words}', '回答你的{words}'],
];
export const PROMISE_SENTENCES: readonly Sentence[] = PROMISES.flatMap(([english, chinese]) => [
  [`I will shortly ${english}.`, `我稍后${chinese}。`] as const,
  [`I will also ${english}.`, `我也会${chinese}。`] as const,
]);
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
  const questions = clausesOf(text.replace(mail, ''))
    .filter((clause) => !own.includes(clause))
    .flatMap((clause) => clause.split('、'))
    .concat(sentencesOf(mail))
    .flatMap((sentence): Question[] => {
      // "他同意价格" asks for nothing.
      const named = /同意|接受了|满意/.test(sentence) ? [] : namedIn(sentence);
      if (named.length) return named.length > 1 ? named : named.map((one) => ({ ...one, asked: sentence }));
      const asked = sentence.replace(/^.*?[：:]/, '').replace(/^.*?问(?:一?下)?/, '');
      return isQuestion(sentence) ? [{ english: yesTo(asked, trade), chinese: asked, asked }] : [];
    });
  return questions.filter(
    ({ chinese }, at) => questions.findIndex((other) => other.chinese === chinese) === at,
  );
}

const isDecision = ({ english }: Question): boolean => english.endsWith('.');
const YES = /^(?:回他|告诉他|说)?(都)?(?:可以|能|行|没问题|有|好|欢迎|当然)(?:做|接受|可以)?[的啊]?$/;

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
  if (english.startsWith('send '))
    return /附/.test(clause) ? `Please find ${english.slice(5)} attached.` : '';
  if (!english.endsWith('.')) return '';
  return /[不没]/.test(clause) ? english.replace(/^We can /, 'Unfortunately, we cannot ') : english;
}

/** Answers a buyer's questions with what the user says or has said before. */
export function answerQuestions(questions: readonly Question[], text: string, trade: Trade) {
  const own = ownClauses(text);
  const claims = readClaims(trade.statements, trade);
  const used = new Set<string>();
  const known = questions.map((question) => {
    const fact = FACTS.find(({ name }) => name === question.chinese);
    const stated = fact && factInEnglish(fact, trade);
    if (stated) return { question, answers: [stated] };
    const answers = claims.flatMap(({ clause, english }) => {
      if (english !== question.english && !isAbout(clause, question)) return [];
      const answer = english ?? decide(clause, question);
      if (answer || question.english.startsWith('send ')) used.add(clause);
      return answer || [];
    });
    return { question, answers };
  });
  // Nothing tells which words of the user's answer a question in English.
  const others = claims.flatMap(({ clause, english }) =>
    english && own.includes(clause) && !used.has(clause) && !termsIn(clause).length ? english : [],
  );
  for (const { answers, question } of known)
    if (!answers.length && isLatin(question.asked ?? '') && others.length) answers.push(others.shift()!);
  const undecided = known.filter(({ answers, question }) => !answers.length && isDecision(question));
  const yes = own.find((clause) => YES.test(clause));
  if (yes && (undecided.length === 1 || yes.includes('都'))) {
    used.add(yes);
    for (const { answers, question } of undecided) answers.push(question.english);
  }
  return {
    answers: known.flatMap(({ answers }) => answers),
    /** Questions without an answer. */
    open: known.flatMap(({ question, answers }) => (answers.length ? [] : question)),
    /** What the user says besides. */
    rest: own.filter((clause) => !used.has(clause)),
  };
}

/** Promises the answers to open questions for later. */
export function promiseAnswers(open: readonly Question[]): string {
  const english = open.map((question) => question.english);
  const sent = english.filter((one) => one.startsWith('send '));
  const decisions = open
    .filter(isDecision)
    .map((one) => one.english.slice(0, -1).replace(/^./, (first) => first.toLowerCase()));
  const terms = english.filter((one) => one && !sent.includes(one) && !one.endsWith('.'));
  const others = english.filter((one) => !one).length;
  return [
    listInEnglish(terms),
    listInEnglish(sent.map((one) => one.slice('send '.length))),
    decisions.join(' and whether '),
    others && `${open.length > others ? 'other ' : ''}question${others > 1 ? 's' : ''}`,
  ]
    .flatMap((words, at) => (words ? fill(PROMISES[at]![0], { words }) : []))
    .map((promise, at) => (at ? `I will also ${promise}.` : `I will shortly ${promise}.`))
    .join(' ');
}
