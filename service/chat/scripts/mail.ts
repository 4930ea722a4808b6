import { englishName } from '../../trade/goods';
import {
  amountInEnglish,
  certificatesInEnglish,
  cityOf,
  deliveryTimesInEnglish,
  deliveryTimesText,
} from '../../trade/sentences';
import type { Sentence } from '../../outreach/texts/sentence';
import { findTopic, firstNameToGreet, namesCompany } from './company';
import type { AnswerScript } from './script';

const capitalized = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);

/** Can be said without any facts. */
const PRICE_LIST = 'We can send you a price list.';

/** The sentences of these mails with their translation, apart from those that all mails share. */
export const CHAT_MAIL_SENTENCES: readonly Sentence[] = [
  ['What may be useful for your next season:', '下面几点也许对你们下一季有用：'],
  ['I noticed your range of {goods}.', '我注意到你们在经营{goods}。'],
  ['Thank you for your interest in our {goods}.', '感谢你对我们的{goods}感兴趣。'],
  ['The price list is attached.', '附上报价单。'],
  ['Which quantity and delivery port should I quote for?', '请问按多少数量、哪个目的港报价？'],
];

/** Writes a first mail in English and explains its wording. */
export const outreachMail: AnswerScript = (reply, input) => {
  const { company, product } = findTopic(input);
  const { trade } = input;
  const name = company.display_name;
  // A request may name only a country: "收件人是法国一家批发商".
  const isNamed = namesCompany(input) && (input.text.includes(name) || !!input.findCompany(name));
  const person = isNamed ? firstNameToGreet(company, input.text) : 'there';
  const goods = englishName(product, trade.named);
  const order = amountInEnglish(trade.facts.moq ?? '');
  const facts = [
    deliveryTimesInEnglish(trade).trim(),
    certificatesInEnglish(trade).trim(),
    order && `Our minimum order is ${order}.`,
  ].filter(Boolean);
  reply
    .step('了解收件人', isNamed ? [`公司：${name}`, '查看在售产品与近期采购'] : ['没有指定公司'])
    .step('撰写开发信', ['控制在 120 词以内']);
  // The client also shows the mail of a quoted company in that company's profile.
  if (input.quotes.length) reply.company(company);
  reply.endSteps();
  if (/三句|3 ?句/.test(input.text)) {
    reply.say(`正好三句话：

**Subject:** ${capitalized(goods)} for ${isNamed ? name : 'your range'}

> Hi ${person},
>
> ${isNamed ? `I noticed your range of ${goods}.` : `We make ${goods}.`}${deliveryTimesInEnglish(trade) || ` ${PRICE_LIST}`} Shall I send you photos and prices?
>
> Best regards,
> ${trade.sender}

第一句${isNamed ? '说对方' : '说产品，知道收件公司以后换成对方在卖的款式'}，第二句给一个能验证的数字，第三句只需要回答“是”或“否”。`);
    return { intent: ['outreach_email'], kb_used: input.hasKnowledgeBase };
  }
  reply.say(`可以直接使用的版本：

**Subject:** Quick question about your range of ${goods}

> Hi ${person},
>
> ${isNamed ? `I saw that ${name} sells ${goods}. We are based in ${cityOf(trade)}, and would like to supply you.` : `We are based in ${cityOf(trade)}, and would like to supply your company with ${goods}.`}
>
> What may be useful for your next season:
>
${(facts.length ? facts : [PRICE_LIST]).map((fact) => `> - ${fact}`).join('\n')}
>
> May I send you photos and prices of a few products that could fit your range?
>
> Best regards,
> ${trade.sender}

**为什么这样写**

1. ${isNamed ? '第一句说的是对方，不是自我介绍，打开后更容易读下去。' : '还没有指定收件公司。告诉我公司名，第一句可以改成说对方。'}
2. 只给能验证的承诺${deliveryTimesText(trade) && `：${deliveryTimesText(trade)}`}，不堆形容词。
3. 结尾是一个可以用“是”或“否”回答的小问题，回复成本低。

建议在对方时间周二或周三上午发送；4 个工作日没有回复，再发第二封，只补充一张实拍图。`);
  return { intent: ['outreach_email'], kb_used: input.hasKnowledgeBase };
};

/** Replies to a buyer who asked for prices and samples. */
export const replyMail: AnswerScript = (reply, input) => {
  const { company, product } = findTopic(input);
  const { trade } = input;
  // The contacts of a company that the user does not have are invented; nobody may be greeted by their names.
  const person =
    namesCompany(input) && input.findCompany(company.display_name)
      ? firstNameToGreet(company, input.text)
      : 'there';
  reply
    .step('查看往来邮件', [`公司：${company.display_name}`])
    .step('撰写回复')
    .endSteps().say(`可以这样回复：

> Hi ${person},
>
> Thank you for your interest in our ${englishName(product, trade.named)}.${deliveryTimesInEnglish(trade)}${certificatesInEnglish(trade)} The price list is attached.
>
> Which quantity and delivery port should I quote for?
>
> Best regards,
> ${trade.sender}

发送前请附上报价单，并核对交期。`);
  return { intent: ['outreach_email'] };
};
