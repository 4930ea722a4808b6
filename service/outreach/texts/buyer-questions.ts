import { patternOf } from '../../edit-requests/patterns';
import { asideIn } from '../../edit-requests/asides';
import { amountsInFigures, clausesOf } from '../../edit-requests/read-request';
import { claimInEnglish, insideSentence, polishNumbers, readClaims, typedFor } from '../../trade/claims';
import { ownClauses, RECEIVED_MAIL } from '../../trade/company-facts';
import { isPlural } from '../../trade/agreement';
import { LAMPS, type Trade } from '../../trade/example';
import { isLatin } from '../../trade/goods';
import { namesIn } from '../../trade/other-names';
import { sentenceOf } from '../../trade/typed-english';
import lines from './buyer-questions.txt?raw';
import { beginningOfAnswer, yesInEnglish } from './english-questions';
import { FACTS, factInEnglish } from './facts';
import { hasEnglish, readOffer, type Said } from './offers';
import { needsOnlyThanks } from './replies';
import requests from './reply-requests.txt?raw';
import { rowsOf, type Sentence } from './sentence';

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
const QUESTIONS = rowsOf(lines).map(([words = '', english = '', chinese = '']) => ({
  words: new RegExp(words, 'i'),
  english,
  chinese,
}));

/** The names of what buyers ask for. */
export const QUESTION_NAMES: readonly Sentence[] = QUESTIONS.map(({ english, chinese }) => [
  english.replace(/^send |\.$/g, '').toLowerCase(),
  chinese,
]);

/** The questions that a sentence contains. */
export function namedIn(sentence: string): Question[] {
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

const ASKS = patternOf('asks in mail');
/** The sentences of a mail in which the buyer asks for something; if there are none, its last one. */
function sentencesOf(mail: string): string[] {
  const sentences = mail
    .replaceAll(
      /(?:^\s*[-•*]|(?:^|\s)\(?\d[.)])\s+(?=([a-z]+))/gim,
      (_, word: string) => `\n${ASKS.test(word) ? '' : 'Please tell me '}`,
    )
    // "We pay against documents. Is that possible?" is one question.
    .replaceAll(
      /\.\s+(?=(?:Is (?:that|this|it)\b|(?:[Pp]lease|[Kk]indly) (?:advise|reply|help|respond|check|comment|confirm(?=[.?]|$))[^.?]{0,20}(?:[.?]|$)))/g,
      ', ',
    )
    .replace(/^(?:Hi|Hello|Hey|Dear)\b[^,.!\n]{0,30}[,.!\n]\s*/, '')
    .split(
      /(?<=[.?!])\s+|\n+|,? and (?=(?:do|does|can|could|is|are|what|how|which|when|where|will)\b[^.]*\?)/,
    );
  const asking = sentences.filter((sentence) => ASKS.test(sentence));
  return asking.length || needsOnlyThanks(mail)
    ? asking
    : sentences.filter((sentence) => / .* .*[.!]$/.test(sentence)).slice(-1);
}
const isQuestion = (sentence: string): boolean =>
  /[?？吗]|(.)[不没]\1|是否|可否|什么|哪|怎么|多|几|谁/.test(sentence);
const VAGUE = patternOf('vague');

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
  const inMail = sentencesOf(mail);
  const questions = clausesOf(
    text.replace(mail, '，').replace(/(?:怎么|如何|咋)[回答].*|[请帮]我回(?:复|一下|他)?$/, ''),
  )
    .filter((clause) => !own.includes(clause))
    .flatMap((clause) => clause.split('、'))
    .concat(inMail)
    .flatMap((sentence): Question | Question[] => {
      // "他问价格，包装", but not "他要报价，五层瓦楞" or "他同意价格".
      isList = sentence.includes('问') || (isList && !/[说嫌要]|觉得/.test(sentence));
      const asks = isList || isQuestion(sentence) || isOnlyNames(sentence) || inMail.includes(sentence);
      if (!asks && !isLatin(sentence) && !/[要看嫌](?!求)/.test(sentence)) return [];
      const asked = sentence
        .replace(/^.*?[：:]/, '')
        .replace(/^.*?问(?:一?下)?|^还?[想要]知道|^Please tell me (?=[a-z])/, '');
      const named = namedIn(sentence);
      const yes = /^(?:and |also )?(?:(?:can|do) you|can we)\b|\b(?:if|whether) you\b/i.test(asked)
        ? yesInEnglish(asked)
        : '';
      // "Can you print a photo in full colour?" asks for neither photos nor colours.
      const isOne = yes || /^which\b/i.test(asked);
      if (named.length > 1 && !isOne) return named;
      if (named[0]) {
        const { chinese, english } = named[0];
        const isTerm = isOne && (named.length > 1 || !/^$|^send |\.$/.test(english));
        const answer = yes || (named.length > 1 ? '' : english);
        return { ...named[0], english: answer, chinese: isTerm ? asked : chinese, asked };
      }
      return asks && asked && !/^(?:有没有$|剩下|余款|尾款|\d+.{1,2}$)/.test(asked)
        ? { english: yesTo(asked, trade), chinese: asked, asked }
        : [];
    });
  return questions.filter(
    ({ chinese }, at) => questions.findIndex((other) => other.chinese === chinese) === at,
  );
}

const DECISION = patternOf('decision');
const COMMON = patternOf('common');
const TELLING_WORDS = patternOf('telling words');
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
  // "起订20台" is no price for 20 units.
  (!(words && namedIn(clause).length) && hasWordsOf(clause, english, asked));
/** Whether the user's words have some of a question. */
const hasWordsOf = (clause: string, english: string, asked: string): boolean =>
  // "The lids cost" answers "Are the lids included?"
  english.match(TELLING_WORDS)?.some((word) => asked.includes(word)) ||
  latinWordsIn(asked).some((word) => clause.includes(word)) ||
  latinWordsIn(clause).some((word) => asked.includes(word)) ||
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
  const { english, asked = '' } = question;
  if (/^有.+的$/.test(clause) && english.startsWith('Yes, ')) return english;
  // "45做不了" refuses a price, not any discount.
  if (!isDecision(clause, question) || (question.chinese === '折扣' && /\d/.test(clause))) return undefined;
  const item = /^send (?:our |a )?(.+)/.exec(english)?.[1];
  const isNo = /[不没]|拒绝/.test(clause.replace('没问题', ''));
  if (item)
    return isNo
      ? `Unfortunately, we do not have ${isPlural(item.split(' of ')[0]!) ? '' : 'a '}${item}.`
      : `I will send you ${english.slice(5)} shortly.`;
  if (!english.endsWith('.')) {
    // "CE有" for "有没有CE？"
    const name = isDecision(clause) ? latinWordsIn(asked).join('和') : '';
    return name && claimInEnglish(name + clause, LAMPS);
  }
  if (!isNo) return english;
  if (english.startsWith('“')) return english.replace(/Yes\.$/, 'No.');
  const no = insideSentence(english)
    .replace(/^we (?!can |will |are |have passed)/, 'we do not ')
    .replace(/^((?!we do not).*?) (can|will|are|have)\b/, '$1 $2 not');
  // "There is an extra charge." has another opposite.
  if (!/\bnot\b/.test(no)) return undefined;
  const answer = `Unfortunately, ${no.replace('can not', 'cannot')}`;
  return /现在|目前|暂时/.test(clause) ? answer.replace(/\.$/, ' at the moment.') : answer;
}

/** Short answers that need the name of what the buyer has asked for: "6周左右", "500个", "附件里". */
function inFull(clause: string, questions: readonly Question[]): string {
  const isNumber = /^[\d.,]+$/.test(clause);
  const isKnown = isDecision(clause) || (hasEnglish(clause) && !/附件/.test(clause));
  const isTerm = /^.{0,2}[\d一二两三四五六七八九十半]|附件|[周月]/.test(clause);
  if (!isTerm || isKnown || clause.endsWith('的话') || (isNumber && questions.length > 1)) return clause;
  const answers = questions.flatMap(({ chinese, asked = '' }) => {
    const isTime = /期|时间/.test(chinese);
    return [
      // "能保温几小时" becomes "能保温12小时".
      asked.replace(/几\p{sc=Han}{0,2}|多少\p{sc=Han}?|多[久长大重高宽]|什么时候|哪天/u, clause),
      isTime || !/[天周月]/.test(clause) ? chinese + clause + (isNumber && isTime ? '天' : '') : '',
      // "5号之前" answers any question about a date.
      /时候|几号|哪天|最晚|\bwhen\b/i.test(asked) ? `${clause}就行` : '',
    ];
  });
  return answers.find((one) => /^\p{sc=Han}|就行$/u.test(one) && hasEnglish(one)) ?? clause;
}

/**
 * Words that tell the assistant what to do, and the buyer nothing: whole clauses, such as "帮我写个回信", "收件人是 Jan" and
 * "我们是做雨伞的", then beginnings, such as "回复 Anna：" and "你跟他说".
 */
const REQUEST = new RegExp(requests.trim().replaceAll('\n', '|'));

/** What the user wants to answer. */
export const answersIn = (text: string): string[] =>
  ownClauses(text)
    .flatMap((clause) =>
      amountsInFigures(clause)
        .replace(/也?告诉[他她](?:一?[下声])?$/, '')
        .replace(REQUEST, '')
        .replace(/^[行好能]$/, '可以')
        .split(
          /(?<=\d)(?=要\S{2,9}以上)|(?<=^(?:他们?|客户)?(?:如果|要是|只要).{2,12}|的话)(?=我们?也?(?:可以|能|就|给)|(?<=[认付定].{1,8})\d|(?<!我们?|也|可以|能|就)(?:可以|能|就|给|先))|(?<=可以|没问题|能|行)(?:但是?|不过)|(?<=..)(?=所以)/,
        ),
    )
    .filter(
      (clause) => /[\p{L}\d]/u.test(clause) && (isDecision(clause) || hasEnglish(clause) || !asideIn(clause)),
    );

/** Whether the user's own words answer a buyer: "客户问能不能贴牌，可以". */
export const tellsBuyer = (text: string): boolean =>
  answersIn(text).some((clause) => (isDecision(clause) && !clause.includes('拒绝')) || hasEnglish(clause));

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

/** "The price is ", "The breaking load is " */
const startOfValue = ({ english, asked = '' }: Question): string =>
  beginningOfAnswer(asked, /^send |\.$/.test(english) ? '' : english);
/** "断裂强度是3吨" after "What is the breaking load?" */
function valueFor(clause: string, question: Question): string | undefined {
  // "蓝牙款的5美金" is the price of some goods only.
  const [, value = ''] =
    /^(?:(?:(?!不[超高低少大小]|[最至][多少高低]|[低小]于)\p{sc=Han}){2,6}?(?<!的)[是有在]?)?((?:不[超高低少大小]\S|[最至]\S|[低小]于)?\d(?!.*(?:美|刀)).*)$/u.exec(
      clause,
    ) ?? [];
  const english = value && namesIn(value.toLowerCase())(['{value}'], [])?.['value'];
  const beginning = startOfValue(question);
  return english && beginning ? polishNumbers(`${beginning}${english}.`) : undefined;
}

/** Answers a buyer with what the user says, and his other questions with what the profile has. */
export function answerQuestions(questions: readonly Question[], text: string, trade: Trade) {
  const own = answersIn(text).map((clause) => inFull(clause, questions));
  const offer = readOffer(own, trade);
  const topics = offer.map((one) => questions.filter((question) => isAbout(one, question)));
  let end = 0;
  const answers = offer.map(({ clause, english }, at) => {
    const start = text.indexOf(clause, end);
    end = Math.max(end, start + clause.length);
    const before = text.slice(0, Math.max(0, start)).replace(/[\s\p{P}]+$/u, '');
    const others = questions.filter((question) => !topics.flat().includes(question));
    // "可以" answers the question before it or the only one, and "都可以" all. Nothing tells which words answer a question in English.
    if (!topics[at]!.length && isDecision(clause)) {
      // "可以发" answers "能不能发到吉达".
      const verb = clause.replaceAll(/可以|没问题|[不能的也都]/g, '') || '\n';
      const last = questions.find(({ asked }) => asked && (before.endsWith(asked) || asked.includes(verb)));
      topics[at] = last ? [last] : others.length < 2 || clause.includes('都') ? others : [];
      if (questions.length === 1) topics[at] = [...questions];
    }
    const about = topics[at]!;
    const [asked, ...more] = about.length ? about : others.filter(startOfValue);
    const value = asked && !more.length ? valueFor(clause, asked) : undefined;
    const said = english && (!VAGUE.test(english) || own.length < 2) ? english : undefined;
    const [unit = 'each'] = /\bper (?:\w+²?)(?=[?.]| and )/.exec(asked?.asked ?? '') ?? [];
    const decided = about.flatMap((question) => decide(clause, question) ?? []).join(' ');
    // "2.8米" is no length if the buyer asks for the width.
    const known =
      typedFor(clause, trade) ??
      (decided ||
        (value && /^\d/.test(clause) ? value : said?.replace(/(?<=USD [\d.,]+) each(?=[.,])/, ` ${unit}`)));
    if (value && !known) topics[at] = [asked!];
    return { clause, about: topics[at]!, english: known ?? value };
  });
  const facts = questions
    .filter((question) => !topics.flat().includes(question))
    .map((question) => ({ about: [question], english: factFor(question, trade, own) }));
  const sentences = [...answers, ...facts].filter(({ english }) => english);
  const open = questions.filter((question) => !sentences.some(({ about }) => about.includes(question)));
  // What the user says may answer any question that has no name.
  const isCertain = ({ words }: Question) => words || answers.every(({ about }) => about.length);
  return {
    sentences: [...new Set(sentences.map(({ english = '' }) => english))],
    /** Those that are not from his profile. */
    said: answers.flatMap(({ english }) => english ?? []),
    /** What the user says, but has no English yet. */
    unknown: answers.flatMap(({ clause, english }) =>
      english || (sentences.length && isDecision(clause)) ? [] : clause,
    ),
    /** Questions that are certainly open, and others that may be. */
    open: open.filter(isCertain),
    unclear: open.filter((question) => !isCertain(question)),
  };
}

/** Answers a question with what the user has entered for it. His English stays as it is. */
export function answerWith(words: string, question: Question, trade: Trade) {
  if (!isLatin(words)) return answerQuestions([question], words && `跟他说${words}`, trade);
  const [, decision, rest = ''] = /^(?:(yes|no|sure|ok|of course)\b[\s,.;]*)?(.*)$/is.exec(words.trim())!;
  const decided = decision && decide(/^no/i.test(decision) ? '不行' : '可以', question);
  const beginning = decided ? '' : startOfValue(question);
  const sentences = (decided ? rest : words)
    .split(/(?<=[.?!])\s+|;\s*/)
    .filter(Boolean)
    .map((one, at) => sentenceOf(one, trade, at ? '' : beginning));
  return { sentences: decided ? [decided, ...sentences] : sentences, unknown: [], open: [], unclear: [] };
}
