import { SALES_TEAM } from '../../trade/example';
import { claimInEnglish } from '../../trade/claims';
import { englishName, isLatin } from '../../trade/goods';
import { amountInEnglish } from '../../trade/sentences';
import { clausesOf, countOf } from '../../edit-requests/read-request';
import { FACTS, listInEnglish, sameAs, signatureOf, termsIn } from '../../outreach/texts/facts';
import { paragraphOf, sentencesOf } from '../../outreach/texts/mail-paragraphs';
import { mailTexts } from '../../outreach/texts/plan-mails';
import { answerTo } from '../../outreach/texts/replies';
import { fill, type Sentence } from '../../outreach/texts/sentence';
import { findTopic, firstNameToGreet, isCompanyKnown, sortByImports } from './company';
import type { AnswerScript, ScriptInput } from './script';

/** The sentences of these mails with their translation, apart from those that all mails share. */
export const CHAT_MAIL_SENTENCES: readonly Sentence[] = [
  ['Thank you for your interest in our {goods}.', '感谢你对我们的{goods}感兴趣。'],
  ['Thank you for your enquiry about {amount} of {goods}.', '感谢你询价 {amount}{goods}。'],
  ['I will confirm the {terms} shortly.', '{terms}我稍后确认。'],
  ['Which {terms} should I quote for?', '请问按什么{terms}报价？'],
  ['Shall I send you a pro forma invoice?', '要给你发形式发票吗？'],
  ['Where should we send the {samples}?', '{samples}寄到哪里？'],
];

/** The user's own words in a request: "告诉他样品免费", but not "他问样品是不是免费". */
const ownClauses = (text: string): string[] =>
  clausesOf(text).filter((clause) => !/问|能不能|是不是|[想要]|[吗?？]$/.test(clause));

/** A first mail, or a reminder, to the company that the user means. */
function writeMailTo(input: ScriptInput) {
  const { company, product } = findTopic(input);
  const { trade } = input;
  const name = company.display_name;
  // A request may name only a country: "收件人是法国一家批发商".
  const isNamed = isCompanyKnown(input) && (input.text.includes(name) || !!input.findCompany(name));
  const person = isNamed ? firstNameToGreet(company, input.text) : 'there';
  const goods = englishName(product, trade.englishNames);
  const isReminder = /跟进|提醒|催|没回|不回|没有?回复|第二封/.test(input.text);
  const mails = mailTexts(isNamed ? name : 'your company', goods, isNamed, trade, ownClauses(input.text));
  const { subject, lines } = mails[isReminder ? 1 : 0]!;
  // Three sentences: whom the mail is for, what is offered, and the question.
  const sentences = lines.flatMap((line) => sentencesOf(paragraphOf(line)));
  const isShort = /三句|3 ?句/.test(input.text);
  const body = isShort ? [[...sentences.slice(0, 2), ...sentences.slice(2).slice(-1)].join(' ')] : lines;
  const text = [`Hi ${person},`, ...body, `Best regards,\n${signatureOf(trade)}`].join('\n\n');
  return {
    company,
    isNamed,
    isReminder,
    mail: `**Subject:** ${subject}\n\n${text.replaceAll(/^/gm, '> ')}`,
  };
}

/** Asks for the name that is missing below the mail. */
const askForName = ({ trade }: ScriptInput): string =>
  trade.sender === SALES_TEAM
    ? `\n\n还不知道你的英文名，署名先写了 ${SALES_TEAM}。说“署名改成 Lily Chen”这样的一句，以后的邮件也会用它。`
    : '';

const TO_EACH = /每[家个]|各(?:写|来|发)|都(?:写|来|发)|挨个|一家一封|分别/;
const MAX_MAILS = 5;

/** Writes a first mail in English and explains its wording; or one to each company of the list. */
export const outreachMail: AnswerScript = (reply, input) => {
  const kb_used = input.hasKnowledgeBase;
  if (TO_EACH.test(input.text) && input.companies.length > 1) {
    const companies = sortByImports(input.companies).slice(0, MAX_MAILS);
    const mails = companies.map(({ id, display_name }) => {
      const { mail } = writeMailTo({ ...input, quotes: [{ type: 'company_basic', id, display_name }] });
      return `### ${display_name}\n\n${mail}`;
    });
    reply
      .step('撰写开发信', [`共 ${companies.length} 家公司`])
      .endSteps()
      .say(`进口最多的 ${companies.length} 家，每家一封：\n\n${mails.join('\n\n')}${askForName(input)}`);
    return { intent: ['outreach_email'], kb_used };
  }
  const { company, isNamed, isReminder, mail } = writeMailTo(input);
  reply
    .step(
      '了解收件人',
      isNamed ? [`公司：${company.display_name}`, '查看在售产品与近期采购'] : ['没有指定公司'],
    )
    .step('撰写开发信', ['控制在 120 词以内']);
  // The client also shows the mail of a quoted company in that company's profile.
  if (input.quotes.length) reply.company(company);
  reply.endSteps().say(`可以直接使用的版本：

${mail}

**为什么这样写**

1. ${isReminder ? '先提到上一封信，再给对方一个新的理由回复。' : isNamed ? '第一句说的是对方，不是自我介绍，打开后更容易读下去。' : '还没有指定收件公司。告诉我公司名，第一句可以改成说对方。'}
2. 只给能验证的承诺，不堆形容词。
3. 结尾是一个容易回答的小问题，回复成本低。${askForName(input)}

${/[德法西葡俄日韩意阿][国拉]?[语文]|西班牙/.test(input.text) ? '我只会写英文，要别的语言，请先用翻译工具转一遍，再请人看看。\n\n' : ''}建议在对方时间周二或周三上午发送；4 个工作日没有回复，再${isReminder ? '发最后一封短信' : '发第二封，只补充一张实拍图'}。`);
  return { intent: ['outreach_email'], kb_used };
};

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
  const unknown = [!amount && !facts.price && 'quantity', !facts.term && 'delivery port'].filter(Boolean);
  const questions = [
    unknown.length > 0 && `Which ${unknown.join(' and ')} should I quote for?`,
    /样品|寄样|samples?\b/i.test(text) && `Where should we send the ${samples ? `${samples} ` : ''}samples?`,
  ].filter((question) => question !== false);
  return [
    `Thank you for your ${amount ? `enquiry about ${amount} of` : 'interest in our'} {goods}.`,
    ['单价', ...termsIn(text).map(({ name }) => name)].join('、'),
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
  const { company, product } = findTopic(received ? { ...input, lastCompany: received.company } : input);
  const lines = answerTo(received?.text ?? text)?.map(([english]) => english) ?? answerEnquiry(input);
  const goods = englishName(product, trade.englishNames);
  const sentences = lines.filter(isLatin).map((line) => fill(line, { goods }));
  const asked = lines.filter((line) => !isLatin(line)).flatMap((line) => line.split('、'));
  const said = termsIn(ownClauses(text).join('，')).map(({ name }) => name);
  const claims = ownClauses(text).flatMap((clause) => claimInEnglish(clause, trade) ?? []);
  const facts: string[] = [];
  const missing: string[] = [];
  for (const { name, sentence, read } of FACTS) {
    if (![...asked, ...said].includes(name)) continue;
    const values = read(trade);
    if (values) facts.push(fill(sentence[0], values));
    else if (AWAITED[name] && !claims.some(sameAs(sentence[0]))) missing.push(name);
  }
  const [thanks, ...more] = sentences.filter((sentence) => !isQuestion(sentence));
  const isNew = (claim: string) =>
    !FACTS.some(({ sentence: [template] }) => [claim, ...facts].filter(sameAs(template)).length > 1);
  const awaited = listInEnglish(missing.map((name) => AWAITED[name]!));
  const body = [
    thanks,
    ...facts,
    ...claims.filter(isNew),
    ...more,
    awaited && `I will confirm the ${awaited} shortly.`,
  ];
  // The contacts of a company that the user does not have are invented; nobody may be greeted by their names.
  const isKnown = input.findCompany(company.display_name) !== undefined;
  const mail = [
    `Hi ${isKnown ? firstNameToGreet(company, text) : 'there'},`,
    body.filter(Boolean).join(' '),
    sentences.filter(isQuestion).join(' '),
    `Best regards,\n${signatureOf(trade)}`,
  ];
  reply
    .step('查看往来邮件', isKnown ? [`公司：${company.display_name}`] : [])
    .step('撰写回复')
    .endSteps().say(`可以这样回复：

${mail.filter(Boolean).join('\n\n').replaceAll(/^/gm, '> ')}

${missing.length ? `对方想知道的${missing.join('、')}，资料里还没有。可以直接告诉我，例如“USD 12 FOB 宁波，30 天”，我写进回复里。` : '发送前请核对价格和交期。'}`);
  return { intent: ['outreach_email'] };
};
