import { toNumber } from '../../edit-requests/read-request';
import {
  answerQuestions,
  promiseAnswers,
  questionsIn,
  type Question,
} from '../../outreach/texts/buyer-questions';
import { factsInEnglish, signatureOf } from '../../outreach/texts/facts';
import { answerTo } from '../../outreach/texts/replies';
import { fill, type Sentence } from '../../outreach/texts/sentence';
import { describeUnknown, readWishes } from '../../outreach/texts/wishes';
import { RECEIVED_MAIL } from '../../trade/company-facts';
import { englishName, isLatin } from '../../trade/goods';
import { amountInEnglish } from '../../trade/sentences';
import { findOffer, findTopic, firstNameToGreet, isCompanyKnown } from './company';
import type { AnswerScript, ScriptInput } from './script';

const ENDING = 'Please let me know if you have any further questions.';
/** The sentences of replies with their translation, apart from those that all mails share. */
export const ANSWER_SENTENCES: readonly Sentence[] = [
  ['Thank you for your interest in our {goods}.', '感谢你对我们的{goods}感兴趣。'],
  ['Thank you for your enquiry about {amount} of {goods}.', '感谢你询价 {amount}{goods}。'],
  ['Thank you for your enquiry about {number} {goods}.', '感谢你询价 {number} 件{goods}。'],
  ['Our price for {goods} is USD {price} {unit}.', '{goods}{unit} {price} 美元。'],
  ['All prices are {company}.', '价格条款都是 {company}。'],
  ['Which {terms} should I quote for?', '请问按什么{terms}报价？'],
  ['Which quantity do you have in mind?', '你打算订多少？'],
  ['Shall I send you a pro forma invoice?', '要给你发形式发票吗？'],
  ['Where should we send the {samples}?', '{samples}寄到哪里？'],
  [ENDING, '还有其他问题，请随时告诉我。'],
];

/** A wish for samples, with their number. */
const SAMPLES =
  /(?:[看寄要拿给有]|想先?)[^，。费\d两一三四五]{0,4}([\d两一三四五]*)[个件款套只台]?(?:免费)?样品?(?!册|本|费)|(?:see|send|need|like|want)\b[^.?]{0,20}\bsamples?\b()/i;

/** Thanks for an enquiry of which only the user's own words are known, and asks what he must know next. */
function answerEnquiry(
  { text, trade: { facts } }: ScriptInput,
  enquiry: string,
  open: readonly Question[],
): string[] {
  // "20 tonnes of rice", but "500 lamps".
  const amount = amountInEnglish(facts.amount ?? '')
    ?.replace(/(?<! pcs| units?)$/, ' of')
    .replace(/ (?:pcs|units?)$/, '');
  const [, samples] = SAMPLES.exec(`${text} ${enquiry}`) ?? [];
  const isPriceOpen = open.some(({ chinese }) => chinese === '单价');
  const unknown = [!amount && 'quantity', !facts.term && 'delivery port'].filter(Boolean);
  const questions = [
    isPriceOpen && unknown.length ? `Which ${unknown.join(' and ')} should I quote for?` : '',
    samples === undefined ? '' : `Where should we send the ${samples ? `${toNumber(samples)} ` : ''}samples?`,
    facts.price && !isPriceOpen && !amount ? 'Which quantity do you have in mind?' : '',
    facts.price && !isPriceOpen && amount ? 'Shall I send you a pro forma invoice?' : '',
  ].filter(Boolean);
  return [
    `Thank you for your ${amount ? `enquiry about ${amount}` : 'interest in our'} {goods}.`,
    ...(questions.length ? questions : [ENDING]),
  ];
}

const isQuestion = (sentence: string): boolean => sentence.endsWith('?') || sentence === ENDING;
/** "回复 Anna：", "帮我写一封回信". */
const REQUEST = /^.*(?:回复|[答回]复?[他她]|答复|[回来]信|回(?:封|一下)|写|询盘)[^：:]*(?:[：:]|$)/;
const SIGNED =
  /(?:[Rr]egards|[Ww]ishes|Thanks|[Ss]incerely|Cheers|Best)[,.!]?\s+(?!Regards|Wishes)(\p{Lu}\p{Ll}+)/u;

/** Answers a buyer's mail with what the user says or has said before. Other answers are promised for later. */
export const replyMail: AnswerScript = (reply, input) => {
  const { trade, text } = input;
  const received = input.findReply?.(isCompanyKnown(input) ? findTopic(input).company : undefined);
  const { company, product } = findOffer(received ? { ...input, lastCompany: received.company } : input);
  const goods = englishName(product, trade.englishNames);
  const told = questionsIn(text, trade);
  const pasted = RECEIVED_MAIL.exec(text)?.[0];
  const enquiry = pasted ?? (told.length ? '' : (received?.text ?? ''));
  const { answers, open, rest } = answerQuestions(
    told.length ? told : questionsIn(enquiry, trade),
    text,
    trade,
  );

  const lines = answerTo(enquiry)?.map(([english]) => english) ?? answerEnquiry(input, enquiry, open);
  const sentences = lines.filter(isLatin).map((line) => fill(line, { goods }));
  const [thanks, ...more] = sentences.filter((sentence) => !isQuestion(sentence));
  const said = rest.map((clause) => clause.replace(REQUEST, '')).filter(Boolean);
  const wishes = readWishes(said, trade);
  const body = new Set([
    thanks,
    ...answers,
    ...wishes.sentences,
    ...factsInEnglish(lines.filter((line) => !isLatin(line)).join(), trade),
    ...more,
    promiseAnswers(open),
  ]);
  // The contacts of a company that the user does not have are invented; nobody may be greeted by their names.
  const isKnown = input.findCompany(company.display_name) !== undefined;
  const person =
    SIGNED.exec(pasted ?? '')?.[1] ??
    (isKnown && !pasted ? firstNameToGreet(company, `${text} ${received?.person}`) : 'there');
  const mail = [
    `Hi ${person},`,
    [...body].filter(Boolean).join(' '),
    sentences.filter(isQuestion).join(' '),
    `Best regards,\n${signatureOf(trade)}`,
  ];
  const hint = open.length
    ? `对方还在等这几点的答案，信里先说稍后答复：${open.map(({ chinese }) => chinese).join('、')}。直接告诉我就行，例如“USD 12 FOB 宁波，30 天，可以贴牌”，我写进回复里。`
    : '发送前请核对价格和交期。';
  reply
    .step('查看往来邮件', isKnown ? [`公司：${company.display_name}`] : [])
    .step('撰写回复')
    .endSteps()
    .say(
      `可以这样回复：\n\n${mail.filter(Boolean).join('\n\n').replaceAll(/^/gm, '> ')}${describeUnknown(wishes)}\n\n${hint}`,
    );
  return { intent: ['outreach_email'] };
};
