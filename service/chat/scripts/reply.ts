import { clausesOf, countOf } from '../../edit-requests/read-request';
import { ownClauses } from '../../trade/company-facts';
import { FACTS, factInEnglish, sameAs, signatureOf, termsIn } from '../../outreach/texts/facts';
import { answerTo } from '../../outreach/texts/replies';
import { fill, type Sentence } from '../../outreach/texts/sentence';
import { describeUnknown, readWishes } from '../../outreach/texts/wishes';
import { englishName, isLatin, listInEnglish } from '../../trade/goods';
import { amountInEnglish } from '../../trade/sentences';
import { findOffer, findTopic, firstNameToGreet, isCompanyKnown } from './company';
import type { AnswerScript, ScriptInput } from './script';

/** The sentences of replies with their translation, apart from those that all mails share. */
export const ANSWER_SENTENCES: readonly Sentence[] = [
  ['Thank you for your interest in our {goods}.', '感谢你对我们的{goods}感兴趣。'],
  ['Thank you for your enquiry about {amount} of {goods}.', '感谢你询价 {amount}{goods}。'],
  ['Our price for {goods} is USD {price} {unit}.', '{goods}{unit} {price} 美元。'],
  ['All prices are {company}.', '价格条款都是 {company}。'],
  ['I will confirm the {terms} shortly.', '{terms}我稍后确认。'],
  ['Which {terms} should I quote for?', '请问按什么{terms}报价？'],
  ['Shall I send you a pro forma invoice?', '要给你发形式发票吗？'],
  ['Where should we send the {samples}?', '{samples}寄到哪里？'],
];

/** Facts that a buyer may wait for, in the words of the mail. */
const AWAITED: Record<string, string> = {
  单价: 'price',
  起订量: 'minimum order',
  交期: 'lead time',
  认证: 'certificates',
  付款方式: 'payment terms',
};

/** The answer to an enquiry of which only the user's own words are known: sentences, and names of facts. */
function answerEnquiry({ text, trade: { facts } }: ScriptInput): string[] {
  const amount = amountInEnglish(facts.amount ?? '');
  const samples = countOf(text, '[个件款套只台]?(?:免费)?样');
  // What the buyer wants to know; the user's own words are wishes.
  const own = ownClauses(text);
  const said = clausesOf(text).filter((clause) => !own.includes(clause));
  const unknown = [!amount && !facts.price && 'quantity', !facts.term && 'delivery port'].filter(Boolean);
  const questions = [
    unknown.length ? `Which ${unknown.join(' and ')} should I quote for?` : '',
    /样品|寄样|samples?\b/i.test(text)
      ? `Where should we send the ${samples ? `${samples} ` : ''}samples?`
      : '',
  ].filter(Boolean);
  return [
    `Thank you for your ${amount ? `enquiry about ${amount} of` : 'interest in our'} {goods}.`,
    ['单价', ...termsIn(said.join('，')).map(({ name }) => name)].join('、'),
    ...(questions.length ? questions : ['Shall I send you a pro forma invoice?']),
  ];
}

const isQuestion = (sentence: string): boolean => sentence.endsWith('?');

/**
 * Answers a buyer's mail: with what the user says, and with the facts that the buyer wants to know. What the user's profile
 * lacks is promised for later.
 */
export const replyMail: AnswerScript = (reply, input) => {
  const { trade, text } = input;
  const received = input.findReply?.(isCompanyKnown(input) ? findTopic(input).company : undefined);
  const { company, product } = findOffer(received ? { ...input, lastCompany: received.company } : input);
  const goods = englishName(product, trade.englishNames);
  const lines =
    (answerTo(text) ?? answerTo(received?.text ?? ''))?.map(([english]) => english) ?? answerEnquiry(input);
  const sentences = lines.filter(isLatin).map((line) => fill(line, { goods }));
  const [thanks, ...more] = sentences.filter((sentence) => !isQuestion(sentence));

  const wishes = readWishes(text, trade);
  const asked = lines.filter((line) => !isLatin(line)).flatMap((line) => line.split('、'));
  const facts = FACTS.filter(({ name }) => asked.includes(name)).map((fact) => ({
    name: fact.name,
    sentence: factInEnglish(fact, trade) ?? wishes.sentences.find(sameAs(fact.sentence[0])),
  }));
  const missing = facts.flatMap(({ name, sentence }) => (!sentence && AWAITED[name] ? name : []));
  const awaited = listInEnglish(missing.map((name) => AWAITED[name]!));
  const body = new Set([
    thanks,
    ...facts.map(({ sentence }) => sentence),
    ...wishes.sentences,
    ...more,
    awaited && `I will confirm the ${awaited} shortly.`,
  ]);
  // The contacts of a company that the user does not have are invented; nobody may be greeted by their names.
  const isKnown = input.findCompany(company.display_name) !== undefined;
  const mail = [
    `Hi ${isKnown ? firstNameToGreet(company, `${text} ${received?.person}`) : 'there'},`,
    [...body].filter(Boolean).join(' '),
    sentences.filter(isQuestion).join(' '),
    `Best regards,\n${signatureOf(trade)}`,
  ];
  const hint = missing.length
    ? `对方想知道的${missing.join('、')}，资料里还没有。可以直接告诉我，例如“USD 12 FOB 宁波，30 天”，我写进回复里。`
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
