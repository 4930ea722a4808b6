import type { ChatMessageFile } from '@/conversation/types';

const file = (name: string, mime_type: string, size_bytes: number): ChatMessageFile => ({
  key: `chat-image/u-complete/seed/${name}`,
  mime_type,
  origin_file_name: name,
  size_bytes,
});

export const files = {
  cards: [
    file('frankfurt-cards.xlsx', 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet', 48_200),
  ],
  catalogue: [file('catalogue-2025.pdf', 'application/pdf', 2_480_000)],
  damage: [file('damage-1.png', 'image/png', 384_000), file('damage-2.png', 'image/png', 402_000)],
};

export const mails = {
  followUp: `> Hi Marisol,
>
> Just checking whether the quotation for the 500 pcs order works for you. If you confirm by Friday, we can ship on **the 28th** and the goods reach Valencia before your spring launch.
>
> Best,
> Zhiyuan

比上一版少了 60 个词，只保留一个问题和一个日期。`,
  catalogueFirst: `目录里的英文我看完了，主要问题是**直译**和**形容词太多**。先改前三段：

1. *Founded in 2009, we make indoor lighting for wholesalers and project contractors.*
2. *Every model ships with its test reports, so your customs file is complete from day one.*
3. *Our production line is very advanced and the quality is excellent and reliable.* ← 这一段建议重写

第三段的两个形容词没有信息量，买家会直接跳过。换成一个能验证的数字会更有力。`,
  catalogueSecond: `> Each lamp burns for four hours before it leaves our line. Last year, 3 in 1,000 came back.

两句话都有数字，读的人自然会得出“质量可靠”的结论，不需要我们自己说。`,
  certificates: `> Hi Tomasz,
>
> Thank you for asking. Please find our CE declaration and RoHS report attached. ENEC certification is in progress; we expect the certificate in about eight weeks and I will send it to you the same day.
>
> Would CE be sufficient for the first batch?

不要写“已经通过”。最后一句把问题交还给对方，很多批发客户其实只需要 CE。`,
  versions: `**A 版：说产品**

> Subject: New rechargeable lanterns for your autumn range
>
> Hi Megan, we have just finished three rechargeable lanterns with a 60-hour battery. Shall I send you the price list?

**B 版：说对方**

> Subject: Your autumn lanterns
>
> Hi Megan, I saw that two of your lanterns are out of stock. We make a similar model and can ship in 30 days. Want a sample?

两版只在主题和第一句上不同，这样结果才能说明问题。`,
  launch: `| 顺序 | 主题 | 目的 |
| --- | --- | --- |
| 第 1 封 | Three lamps you have not seen yet | 引起兴趣，只放一张图 |
| 第 2 封 | The numbers behind the new range | 给出价格区间和交期 |
| 第 3 封 | Last call for autumn samples | 给出样品截止日期 |

已经回复的客户要从后面的邮件里移除，否则会显得像群发。`,
  about: `> We are a lighting manufacturer in Ningbo with 140 people and two assembly lines. Since 2009 we have supplied wholesalers in eleven European countries.
>
> Our customers choose us for three reasons: samples within a week, complete certification files, and one contact person from quotation to delivery.
>
> If you are planning your next season, tell us your target price. We will suggest three models that meet it.`,
};

export const tables = {
  cards: `表格整理好了，先看前五位：

| 姓名 | 公司 | 国家 | 感兴趣的产品 |
| --- | --- | --- | --- |
| Katrin Albers | Silberbach Handels GmbH | 德国 | 筒灯 |
| Piotr Lasota | Srebrna Hurt Sp. z o.o. | 波兰 | 户外灯 |
| Giulia Ferraris | Lumina Forniture S.r.l. | 意大利 | 装饰灯 |
| Bram Hoekstra | Zilverberg Groothandel B.V. | 荷兰 | 露营灯 |
| Camille Perrin | Belrive Négoce SARL | 法国 | 太阳能灯 |

展会后 **5 个工作日内**联系效果最好。建议先给聊过具体数量的 8 位写信，其余的一周后再发。`,
  groups: `**价格**：先问清比较对象，再用数量或包装换价格。

**交期**：把生产、订舱、航程分开写，让对方看到时间花在哪里。

**认证**：能提供的先发，办理中的给出日期，不要含糊。

十二条里有七条其实是在问同一件事：“为什么现在要换供应商？”准备好这个问题的答案，其他异议会少一半。`,
};

/** Advice that users asked for. */
export const advice = {
  payment: `首单建议不要一次放开账期，按金额分三档来谈：

| 订单金额 | 建议方式 | 原因 |
| --- | --- | --- |
| 1 万美元以内 | 30% 预付 + 70% 发货前 | 流程最短，买家也容易接受 |
| 1–5 万美元 | 30% 预付 + 70% 见提单副本 | 货权仍在你手里 |
| 5 万美元以上 | 即期信用证 | 银行信用代替商业信用 |

对方坚持要账期时，先投保出口信用险，并约定**连续两单按时付款后**再放开。`,
  claims: `先稳住对方，再谈责任：

1. **当天回复**：说明已经收到，并请对方发照片、批次号和数量。
2. **两天内给方案**：补发、下单抵扣或部分退款，给两个让对方选。
3. **写明改进**：哪一步出了问题，下一批怎么避免。

把对方的原文贴过来并说“帮我写一封回复”，我可以先起草一版。`,
};
