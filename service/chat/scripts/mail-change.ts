import { englishName } from '../../trade/goods';
import { findTopic, firstNameToGreet } from './company';
import type { AnswerScript } from './script';

const ORDINALS = ['第一封', '第二封', '第三封'];

/** Proposes a new version of a planned mail. The plan itself does not change; the user copies the text. */
export const proposeMailChange: AnswerScript = (reply, input) => {
  const { company, product } = findTopic(input);
  const ordinal = ORDINALS.find((word) => input.text.includes(word)) ?? ORDINALS[0];
  const person = firstNameToGreet(company, input.text);
  const goods = englishName(product, input.trade.named);
  const { sampleDays } = input.trade.facts;
  reply.step('查看触达计划', [`公司：${company.display_name}`, `正在看${ordinal}`]).endSteps()
    .say(`${ordinal}可以改成这样，少了一半的字，只留一个问题：

**Subject:** Two samples of ${goods} for ${company.display_name}?

> Hi ${person},
>
> Two models of our ${goods} fit your current range. Samples leave ${sampleDays ? `within **${sampleDays} days**` : 'this week'}, free of charge.
>
> Shall I send them?
>
> Best regards,
> ${input.trade.sender}

**改动的地方**

1. 去掉了公司介绍，对方在上一封里已经读过。
2. 语气更直接，结尾只需要回答“是”或“否”。

满意的话，把它贴进任务卡片里的${ordinal}再批准；还想调整语气、长度或发送时间，直接告诉我。`);
  return { intent: ['outreach_plan'] };
};
