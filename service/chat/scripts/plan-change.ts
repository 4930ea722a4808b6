import { inSentence } from '../../trade/goods';
import { companyOf, greetedOf } from './company';
import type { Script } from './script';

const PLACES = ['第一封', '第二封', '第三封'];

/** Another version of a mail that is planned, to be taken over by the user: the plan itself stays as it is. */
export const planChange: Script = (reply, asked) => {
  const { company, product } = companyOf(asked);
  const mail = PLACES.find((place) => asked.text.includes(place)) ?? PLACES[0];
  const person = greetedOf(company, asked.text);
  const goods = inSentence(product, asked.trade.goods);
  const { sampleDays } = asked.trade.figures;
  reply.step('查看触达计划', [`公司：${company.display_name}`, `正在看${mail}`]).ready()
    .say(`${mail}可以改成这样，少了一半的字，只留一个问题：

**Subject:** Two samples of ${goods} for ${company.display_name}?

> Hi ${person},
>
> Two models of our ${goods} fit your current range. Samples leave ${sampleDays ? `within **${sampleDays} days**` : 'this week'}, free of charge.
>
> Shall I send them?
>
> Best regards,
> ${asked.trade.sender}

**改动的地方**

1. 去掉了公司介绍，对方在上一封里已经读过。
2. 语气更直接，结尾只需要回答“是”或“否”。

满意的话，把它贴进任务卡片里的${mail}再批准；还想调整语气、长度或发送时间，直接告诉我。`);
  return { intent: ['outreach_plan'] };
};
