import { amountsInFigures, clausesOf } from '../../edit-requests/read-request';
import { claimInEnglish, readClaims, typedFor } from '../../trade/claims';
import { ownClauses, RECEIVED_MAIL } from '../../trade/company-facts';
import { isPlural } from '../../trade/agreement';
import type { Trade } from '../../trade/example';
import { isLatin, listInEnglish } from '../../trade/goods';
import lines from './buyer-questions.txt?raw';
import { FACTS, factInEnglish } from './facts';
import { readOffer, type Said } from './offers';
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

/** "照片和规格" continues a list. */
const isOnlyNames = (sentence: string): boolean =>
  !QUESTIONS.reduce((rest, { words }) => rest.replace(words, ''), sentence).replaceAll(
    /[和与跟及都也的\s]/g,
    '',
  );

/** How a sentence of a mail begins or ends that asks for something. */
const ASKS =
  /\?$|^(?:(?:and|also|so|but)[, ]+)?(?:please|kindly|what|how|which|when|where|who|can|could|do|does|is|are|will|would|let me know|tell me|send)\b|\b(?:would (?:also )?(?:need|like)(?!.*\d)|also need|please|let me know)\b/i;
/** The sentences of a mail in which the buyer asks for something. */
const sentencesOf = (mail: string): string[] =>
  mail
    // "We pay against documents. Is that possible?" is one question.
    .replaceAll(/\.\s+(?=Is (?:that|this|it)\b)/g, ', ')
    .replace(/^(?:Hi|Hello|Hey|Dear)\b[^,.!\n]{0,30}[,.!\n]\s*/, '')
    .split(/(?<=[.?!])\s+|\n+|,? and (?=(?:do|does|can|could|is|are|what|how|which|when|where|will)\b)/)
    .filter((sentence) => ASKS.test(sentence));
const isQuestion = (sentence: string): boolean =>
  /[?？吗]|(.)[不没]\1|是否|可否|什么|哪|怎么|多|几|谁/.test(sentence);
const SWAPPED: Record<string, string> = {
  our: 'your',
  my: 'your',
  us: 'you',
  me: 'you',
  we: 'you',
  your: 'our',
};
/** "Yes, we can ship to your warehouse." for "Can you ship to our warehouse?" */
function yesInEnglish(question: string): string {
  const [, verb = '', rest = ''] =
    /^(?:(?:and|also|so),? )*(can|could|do|are) you (?:also )?(?!tell|send|quote|give|let|confirm|provide|please|think)(.+?)\??$/i.exec(
      question,
    ) ?? [];
  const start = { can: 'can ', could: 'can ', are: 'are ' }[verb.toLowerCase()] ?? '';
  const words = rest.replaceAll(/\b(?:our|my|us|me|we|your)\b/g, (word) => SWAPPED[word]!);
  return rest && `Yes, we ${start}${words}.`;
}
/** "We cannot do that" is clear only as the single answer. */
const VAGUE = /\b(?:do|offer|accept|use|make|have) (?:that|this|it)\.$/;

/** The sentence that says yes to "能不能激光刻字"; '' if there is no English for it. */
function yesTo(question: string, trade: Trade): string {
  if (isLatin(question)) return yesInEnglish(question);
  if (!/吗|(.)[不没]\1|[是可能]否/.test(question)) return '';
  const statement = question
    .replace(/能不能|可不可以|可否|能否|是否可以/, '可以')
    .replace(/(.)[不没]\1/, '$1')
    .replace(/[吗?？]+$/, '');
  // "盘子可以进洗碗机"
  const english =
    claimInEnglish(statement, trade) ?? claimInEnglish(statement.replace(/^.{1,3}(?=可以)/, ''), trade);
  return english && !/\?$|^(?:Please|I|Thank)\b/.test(english) && !VAGUE.test(english) ? english : '';
}

/** Reads what a buyer asks in his mail, or according to the user: "他问能不能贴牌，价格多少". */
export function questionsIn(text: string, trade: Trade): Question[] {
  const [mail = ''] = RECEIVED_MAIL.exec(text) ?? [];
  const own = ownClauses(text);
  let isList = false;
  const questions = clausesOf(
    text.replace(mail, '，').replace(/(?:怎么|如何|咋)[回答].*|[请帮]我回(?:复|一下|他)?$/, ''),
  )
    .filter((clause) => !own.includes(clause))
    .flatMap((clause) => clause.split('、'))
    .concat(sentencesOf(mail))
    .flatMap((sentence): Question[] => {
      // "他问价格，包装", but not "他要报价，五层瓦楞" or "他同意价格".
      isList = sentence.includes('问') || (isList && !/[说嫌要]|觉得/.test(sentence));
      const asks =
        isList || isQuestion(sentence) || isOnlyNames(sentence) || (isLatin(sentence) && ASKS.test(sentence));
      if (!asks && !isLatin(sentence) && !/[要看嫌](?!求)/.test(sentence)) return [];
      const asked = sentence.replace(/^.*?[：:]/, '').replace(/^.*?问(?:一?下)?|^还?[想要]知道/, '');
      const named = namedIn(sentence);
      if (named.length > 1) return named;
      if (named[0]) {
        const isTerm = !/^$|^send |\.$/.test(named[0].english);
        const yes = isTerm && /^(?:and |also )?(?:can|do) you\b/i.test(asked) ? yesInEnglish(asked) : '';
        return [{ ...named[0], ...(yes && { english: yes, chinese: asked }), asked }];
      }
      return asks && asked && !/^(?:有没有$|剩下|余款|尾款)/.test(asked)
        ? [{ english: yesTo(asked, trade), chinese: asked, asked }]
        : [];
    });
  return questions.filter(
    ({ chinese }, at) => questions.findIndex((other) => other.chinese === chinese) === at,
  );
}

/** The words of a plain yes or no. */
const DECISION =
  /可以|没问题|不行|不能|做不了|没有?|接受|欢迎|当然|告诉[他她]|回[他她]|我们|OK|[都能行有好也的啊是做发给到说不了吧天号日前]/gi;
/** Words that are in any question. */
const COMMON = /能不能|可不可以|可以|有没有|多少|多久|怎么|什么|[他她你我]们|[想还]?知道|时候|一[个下]/g;
const latinWordsIn = (text: string): string[] => text.match(/[A-Z][A-Z\d]+|\d{2,}/g) ?? [];
/** Whether the user's words are about a question: "破损包赔" about "破损怎么赔". */
const isAbout = ({ clause, english = '' }: Said, { words, asked = '', ...question }: Question): boolean =>
  (english && english === question.english) ||
  (question.english.endsWith('.') &&
    /可以|能|[不没]/.test(clause) &&
    isDecision(clause, { ...question, asked }) &&
    !isDecision(clause)) ||
  words?.test(clause) ||
  words?.test(english) ||
  latinWordsIn(asked).some((word) => clause.includes(word)) ||
  Array.from(asked.replaceAll(COMMON, ' ').matchAll(/(?=(\p{sc=Han}{2}))/gu)).some(([, pair]) =>
    clause.includes(pair!),
  );

/** Whether a clause only says yes or no to a question, in its words: "COA没有", "11月10号前没问题". */
function isDecision(clause: string, { words = /(?!)/, asked = '', chinese = '' }: Partial<Question> = {}) {
  // "11月10号" is "November 10".
  const numbers = latinWordsIn(asked).reduce(
    (text, word) => text.replace(word, ''),
    clause.replace(/\d+月(?=\d+[号日])/, ''),
  );
  const rest = numbers.replace(words, '').replaceAll(DECISION, '');
  return Array.from(rest.trim()).every((sign) => (asked + chinese).includes(sign));
}

/** The answer in a clause that only says yes or no. Undefined if it says more. */
function decide(clause: string, question: Question): string | undefined {
  const { english } = question;
  // "45做不了" refuses a price, not any discount.
  if (!isDecision(clause, question) || (question.chinese === '折扣' && /\d/.test(clause))) return undefined;
  const item = /^send (?:our |a )?(.+)/.exec(english)?.[1];
  const isNo = /[不没]/.test(clause.replace('没问题', ''));
  if (item)
    return isNo
      ? `Unfortunately, we do not have ${isPlural(item.split(' of ')[0]!) ? '' : 'a '}${item}.`
      : promiseAnswers([question]);
  if (!english.endsWith('.')) return undefined;
  if (!isNo) return english;
  const no = english
    .replace(/^(?:Yes, )?We can /i, 'Unfortunately, we cannot ')
    .replace(/^(?:Yes, )?We have (?=passed)/i, 'Unfortunately, we have not ')
    .replace(/^(?:Yes, )?We (?=have |offer |make )/i, 'Unfortunately, we do not ');
  return no === english ? undefined : no;
}

/** Short answers that need the name of what the buyer has asked for: "6周左右", "500个". */
const SHORT: readonly (readonly [name: string, answer: RegExp])[] = [
  [
    '交期',
    /^(?:大概|大约|要|约)?[\d一二两三四五六七八九十半~到-]+\s*个?(?:工作日|天|周|星期|月|days|weeks)(?:左右|内)?$/,
  ],
  ['起订量', /^[\d,]+[千万]?(?:[个件套台只双条箱米吨]|公斤)$/],
];
function inFull(clause: string, questions: readonly Question[]): string {
  const name = SHORT.find(([, answer]) => answer.test(clause))?.[0] ?? '';
  return questions.some(({ chinese }) => chinese === name) ? name + clause : clause;
}

/** Words that tell the assistant what to do, and the buyer nothing: "回复 Anna：", "你跟他说", "帮我写个回信", "收件人是 Jan". */
const REQUEST = new RegExp(
  [
    // Whole clauses.
    String.raw`^(?:请|麻烦|帮我|替我|你)*[写拟发回](?:一下)?[一这]?[个封]?(?:回复|回信|邮件|信)?(?:给\s*(?:他|她|客户|第.{1,2}家|[A-Z][\w ]*))?(?:[：:]|$)`,
    '^[^：:]*(?:[来回]了?(?:信|邮件|复)了?|询盘)(?:[：:]|$)',
    '^.*(?:收[件信]人|名字(?:写?错|不对|应该|是)|称呼|(?:客户|[他她])叫[A-Z]).*',
    '^(?:不是|也没说|把.*删|.*[他她]没问).*|^(?:改成|是)[A-Z][a-z]+$|^怎么[回说]',
    // Beginnings.
    String.raw`^.*?(?:(?<![返收召退])回(?![收款扣头来到国])复?|答复|告诉|[跟和给对](?=.{1,9}说))\s*(?:他们?|她|客户|对方|[A-Z]\w+)?(?:的?(?:邮件|信))?(?:说|讲)?(?:一?下|清楚|[个封])?[，,：:\s]*`,
    '^(?:加上|补充|就说)[：:]?',
  ].join('|'),
);

/** What the user wants to answer. */
export const answersIn = (text: string): string[] =>
  ownClauses(text)
    .flatMap((clause) =>
      amountsInFigures(clause)
        .replace(/也?告诉[他她](?:一?[下声])?$/, '')
        .replace(REQUEST, '')
        .split(/(?<=\d)(?=要\S{2,9}以上)/),
    )
    .filter((clause) => clause.trim());

/** What the profile says about a question. Prices and discounts are for one buyer. */
function factFor(question: Question, trade: Trade, said: readonly string[]): string | undefined {
  const fact = FACTS.find(({ name }) => name === question.chinese);
  const statements = trade.statements.filter(
    (clause) => !said.includes(clause) && !/[%折惠宜美]/.test(clause),
  );
  return (
    (fact && factInEnglish(fact, trade)) ??
    readClaims(statements, trade).find((one) => one.english && isAbout(one, { ...question, asked: '' }))
      ?.english
  );
}

/** Answers a buyer with what the user says, and his other questions with what the profile has. */
export function answerQuestions(questions: readonly Question[], text: string, trade: Trade) {
  const own = answersIn(text).map((clause) => inFull(clause, questions));
  const offer = readOffer(own, trade);
  const topics = offer.map((one) => questions.filter((question) => isAbout(one, question)));
  const others = questions.filter((question) => !topics.flat().includes(question));
  const answers = offer.map(({ clause, english }, at) => {
    // "可以" answers the only question, and "都可以" all. Nothing tells which words answer a question in English.
    const isForOthers =
      !topics[at]!.length && isDecision(clause) && (others.length < 2 || clause.includes('都'));
    const about = isForOthers ? others.splice(0) : topics[at]!;
    const said = english && (!VAGUE.test(english) || own.length < 2) ? english : undefined;
    const decided = about.flatMap((question) => decide(clause, question) ?? []).join(' ');
    return { clause, about, english: typedFor(clause, trade) ?? (decided || said) };
  });
  const facts = others.map((question) => ({ about: [question], english: factFor(question, trade, own) }));
  const sentences = [...answers, ...facts].filter(({ english }) => english);
  const isOpen = (question: Question) => !sentences.some(({ about }) => about.includes(question));
  return {
    sentences: [...new Set(sentences.map(({ english = '' }) => english))],
    /** What the user says, but has no English yet. */
    unknown: answers.flatMap(({ clause, english }) => (english ? [] : clause)),
    /** Questions that are certainly open: what the user says may answer any question that it does not name. */
    open: answers.every(({ about }) => about.length) ? questions.filter(isOpen) : [],
  };
}

/** Promises the answers to open questions for later, and asks where to send samples. */
export function promiseAnswers(open: readonly Question[]): string {
  const all = open.flatMap(({ english, chinese }) => (chinese === '样品' ? [] : english));
  const terms = all.filter((one) => one && !/^send |\.$/.test(one));
  const sent = all.flatMap((one) => /^send (.+)/.exec(one)?.[1] ?? []);
  const decisions = all.flatMap(
    (one) => /^(?:Yes, )?(.+)\.$/.exec(one)?.[1]?.replace(/^./, (first) => first.toLowerCase()) ?? [],
  );
  const others = all.filter((one) => !one).length;
  const promises = [
    terms.length && `confirm the ${listInEnglish(terms)}~`,
    sent.length && `send you ${listInEnglish(sent)}~`,
    decisions.length && `let you know~ whether ${decisions.join(' and whether ')}`,
    others && `answer your ${others < all.length ? 'other ' : ''}question${others > 1 ? 's' : ''}~`,
  ]
    .flatMap((promise) => promise || [])
    .map((promise, at) => {
      const words = promise.replace('~', at ? '' : ' shortly');
      return at > 1 ? `I will ${words} as well.` : `I will ${at ? 'also ' : ''}${words}.`;
    });
  return [...promises, ...(all.length < open.length ? ['Where should we send the samples?'] : [])].join(' ');
}
