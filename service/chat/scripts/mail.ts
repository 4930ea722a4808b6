import { SALES_TEAM } from '../../trade/example';
import { englishName } from '../../trade/goods';
import { amountInEnglish } from '../../trade/sentences';
import { countOf } from '../../edit-requests/read-request';
import { factsInEnglish, listInEnglish, signatureOf, termsIn } from '../../outreach/texts/facts';
import { paragraphOf, sentencesOf } from '../../outreach/texts/mail-paragraphs';
import { mailTexts } from '../../outreach/texts/plan-mails';
import type { Sentence } from '../../outreach/texts/sentence';
import { findTopic, firstNameToGreet, isCompanyKnown, sortByImports } from './company';
import type { AnswerScript, ScriptInput } from './script';

/** The sentences of these mails with their translation, apart from those that all mails share. */
export const CHAT_MAIL_SENTENCES: readonly Sentence[] = [
  ['Thank you for your interest in our {goods}.', '感谢你对我们的{goods}感兴趣。'],
  ['Thank you for your enquiry about {amount} of {goods}.', '感谢你询价 {amount}{goods}。'],
  ['The price list is attached.', '附上报价单。'],
  ['I will confirm the {terms} shortly.', '{terms}我稍后确认。'],
  ['Which {terms} should I quote for?', '请问按什么{terms}报价？'],
  ['Shall I send you a pro forma invoice?', '要给你发形式发票吗？'],
  ['Where should we send the {samples}?', '{samples}寄到哪里？'],
];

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
  const mails = mailTexts(isNamed ? name : 'your company', goods, isNamed, trade);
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
const AWAITED: Record<string, string> = { 起订量: 'minimum order', 交期: 'lead time', 认证: 'certificates' };

/** Answers what the buyer has asked, with the terms that the user has stated or the profile has, and asks for what is missing. */
export const replyMail: AnswerScript = (reply, input) => {
  const { company, product } = findTopic(input);
  const { trade, text } = input;
  const { price, term } = trade.facts;
  const amount = amountInEnglish(trade.facts.amount ?? '');
  const asked = price ? `单价 ${text}` : text;
  const missing = termsIn(asked).filter(({ name, read }) => name in AWAITED && !read(trade));
  const awaited = listInEnglish(missing.map(({ name }) => AWAITED[name]!));
  const sentences = [
    `Thank you for your ${amount ? `enquiry about ${amount} of` : 'interest in our'} ${englishName(product, trade.englishNames)}.`,
    factsInEnglish(asked, trade) || (awaited ? '' : factsInEnglish('打样、交期、认证', trade)),
    price ? '' : 'The price list is attached.',
    awaited && `I will confirm the ${awaited} shortly.`,
  ];
  const unknown = [!amount && !price && 'quantity', !term && 'delivery port'].filter(Boolean).join(' and ');
  const samples = countOf(text, '[个件款套只台]?(?:免费)?样');
  const questions = [
    unknown && `Which ${unknown} should I quote for?`,
    /样品|寄样|samples?\b/i.test(text) && `Where should we send the ${samples ? `${samples} ` : ''}samples?`,
  ].filter(Boolean);
  // The contacts of a company that the user does not have are invented; nobody may be greeted by their names.
  const isKnown = isCompanyKnown(input) && !!input.findCompany(company.display_name);
  reply
    .step('查看往来邮件', isKnown ? [`公司：${company.display_name}`] : [])
    .step('撰写回复')
    .endSteps().say(`可以这样回复：

> Hi ${isKnown ? firstNameToGreet(company, text) : 'there'},
>
> ${sentences.filter(Boolean).join(' ')}
>
> ${questions.join(' ') || 'Shall I send you a pro forma invoice?'}
>
> Best regards,
> ${signatureOf(trade).replaceAll('\n', '\n> ')}

${missing.length ? `对方问到的${missing.map(({ name }) => name).join('、')}，资料里还没有。` : ''}${price ? '发送前请核对价格和交期。' : '发送前请附上报价单。也可以直接告诉我价格和交期，例如“USD 12 FOB 宁波，30 天”，我写进回复里。'}`);
  return { intent: ['outreach_email'] };
};
