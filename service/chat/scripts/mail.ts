import { englishName } from '../../trade/goods';
import {
  amountInEnglish,
  certificatesInEnglish,
  cityOf,
  deliveryTimesInEnglish,
  deliveryTimesText,
} from '../../trade/sentences';
import type { Sentence } from '../../outreach/texts/sentence';
import { findTopic, firstNameToGreet } from './company';
import type { AnswerScript } from './script';

const capitalized = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);

/** The sentences of these mails with their translation, apart from those that all mails share. */
export const CHAT_MAIL_SENTENCES: readonly Sentence[] = [
  [
    'I noticed {company} has been expanding its range of {goods} this year.',
    '我注意到 {company} 今年一直在扩充{goods}。',
  ],
  [
    'We make the same category in {city} and would like to supply your region.',
    '我们在{city}生产同类产品，希望能为你们所在的地区供货。',
  ],
  ['What may be useful for your next season:', '下面几点也许对你们下一季有用：'],
  ['I noticed your range of {goods}.', '我注意到你们在经营{goods}。'],
  ['Shall I send you a sample?', '要给你寄一件样品吗？'],
  ['Thank you for your interest in our {goods}.', '感谢你对我们的{goods}感兴趣。'],
  ['The price list is attached.', '附上报价单。'],
  ['Two samples are ready for you.', '给你准备好了两件样品。'],
  ['Could you confirm the delivery address?', '能确认一下收货地址吗？'],
];

/** Writes a first mail in English and explains its wording. */
export const outreachMail: AnswerScript = (reply, input) => {
  const { company, product } = findTopic(input);
  const { trade } = input;
  const person = firstNameToGreet(company, input.text);
  const goods = englishName(product, trade.goods);
  const order = amountInEnglish(trade.facts.moq ?? '');
  const facts = [
    deliveryTimesInEnglish(trade),
    certificatesInEnglish(trade).trim(),
    order && `Our minimum order is ${order}.`,
  ].filter(Boolean);
  reply
    .step('了解收件人', [`公司：${company.display_name}`, '查看在售产品与近期采购'])
    .step('撰写开发信', ['控制在 120 词以内']);
  // The client also shows the mail of a quoted company in that company's profile.
  if (input.quotes.length) reply.company(company);
  reply.endSteps();
  if (/三句|3 ?句/.test(input.text)) {
    reply.say(`正好三句话：

**Subject:** ${capitalized(goods)} for ${company.display_name}

> Hi ${person},
>
> I noticed your range of ${goods}. ${deliveryTimesInEnglish(trade)} Shall I send you a sample?
>
> Best regards,
> ${trade.sender}

第一句说对方，第二句给一个能验证的数字，第三句只需要回答“是”或“否”。`);
    return { intent: ['outreach_email'], kb_used: input.hasKnowledgeBase };
  }
  reply.say(`可以直接使用的版本：

**Subject:** Quick question about your range of ${goods}

> Hi ${person},
>
> I noticed ${company.display_name} has been expanding its range of ${goods} this year. We make the same category in ${cityOf(trade)} and would like to supply your region.
>
> What may be useful for your next season:
>
${facts.map((fact) => `> - ${fact}`).join('\n')}
>
> Would it make sense to send you three models that fit your current price range?
>
> Best regards,
> ${trade.sender}

**为什么这样写**

1. 第一句说的是对方，不是自我介绍，打开后更容易读下去。
2. 只给能验证的承诺${deliveryTimesText(trade) && `：${deliveryTimesText(trade)}`}，不堆形容词。
3. 结尾是一个可以用“是”或“否”回答的小问题，回复成本低。

建议在对方时间周二或周三上午发送；4 个工作日没有回复，再发第二封，只补充一张实拍图。`);
  return { intent: ['outreach_email'], kb_used: input.hasKnowledgeBase };
};

/** Replies to a buyer who asked for prices and samples. */
export const replyMail: AnswerScript = (reply, input) => {
  const { company, product } = findTopic(input);
  const { trade } = input;
  reply
    .step('查看往来邮件', [`公司：${company.display_name}`])
    .step('撰写回复')
    .endSteps().say(`可以这样回复：

> Hi ${firstNameToGreet(company, input.text)},
>
> Thank you for your interest in our ${englishName(product, trade.goods)}. ${deliveryTimesInEnglish(trade)} The price list is attached.
>
> Two samples are ready for you. Could you confirm the delivery address?
>
> Best regards,
> ${trade.sender}

发送前请附上报价单，并核对交期。`);
  return { intent: ['outreach_email'] };
};
