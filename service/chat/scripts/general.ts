import type { Script } from './script';

const TOPICS: [words: RegExp, answer: string][] = [
  [
    /付款|信用证|T\/T|账期/i,
    `首单建议不要一次放开账期，按金额分三档来谈：

| 订单金额 | 建议方式 | 原因 |
| --- | --- | --- |
| 1 万美元以内 | 30% 预付 + 70% 发货前 | 流程最短，买家也容易接受 |
| 1–5 万美元 | 30% 预付 + 70% 见提单副本 | 货权仍在你手里 |
| 5 万美元以上 | 即期信用证 | 银行信用代替商业信用 |

对方坚持 O/A 30 天时，可以先投保出口信用险，把保费（约 0.5%–0.8%）写进报价，并约定**连续两单按时付款后**再放开账期。需要的话，我可以把这段话写成给买家的英文邮件。`,
  ],
  [
    /认证|RoHS|CE\b|ENEC|合规|标准/i,
    `面向欧盟销售灯具，一般要准备三类文件：

1. **CE 符合性声明**：覆盖低电压（LVD）、电磁兼容（EMC）和生态设计（ErP）。
2. **RoHS 检测报告**：注意驱动电源和焊点，这两处最容易超标。
3. **EPREL 能效登记**：带不可更换光源的成品也要登记。

ENEC 不是强制的，但德国和北欧的工程客户常常会问。如果还在办理，可以先给出受理回执和预计时间，不要写“已通过”。`,
  ],
  [
    /物流|海运|交期|运费|清关/,
    `从宁波发往汉堡，目前可以这样安排：

- **整柜海运**：约 32–38 天，适合 15 立方米以上的订单。
- **中欧班列**：约 18–22 天，运费大约是海运的 1.6 倍。
- **空运**：5–7 天，只建议用于样品或补货。

报交期时把**生产、订舱、航程、清关**四段分开写，并各留 2–3 天余量。买家最在意的不是最快，而是说到做到。`,
  ],
  [
    /异议|太贵|价格|报价|谈判/,
    `买家说“太贵”时，先弄清楚他在和谁比，再决定让不让价。可以按这个顺序回应：

1. **确认比较对象**：对方的价格是否包含同样的驱动、包装和质保。
2. **换一种降价方式**：数量到 1,000 件降 3%，或改用普通彩盒省 0.35 美元，而不是直接降单价。
3. **给出期限**：报价有效期写 15 天，并说明原材料的变动。

一句可以直接用的话：

> We can reach your target price at 1,000 pcs without touching the driver or the warranty. Would that volume work for your spring range?`,
  ],
];

const WORDING: typeof TOPICS = [
  [
    /文案|润色/,
    `可以。把原文贴在这条消息后面，我会按三步来改：

1. **先删**：去掉 high quality、best price 这类没有信息量的词。
2. **再换**：把形容词换成数字，例如“交货快”改成“30 天交货”。
3. **后排**：买家最关心的一句放到最前面。

举个例子：

> 原文：We are a professional manufacturer with excellent quality.
>
> 改后：We make 40,000 lamps a month. Last year, 3 in 1,000 came back.

改后的两句都能被验证，读的人会自己得出“专业”和“质量好”的结论。`,
  ],
  [
    /询盘/,
    `回复询盘最重要的是**快**和**具体**，可以先用这个版本：

> Hi,
>
> Thank you for your enquiry. Yes, we can supply this model: MOQ 300 pcs, FOB Ningbo, ready in 30 days. The price list and test reports are attached.
>
> Which quantity and delivery port should I quote for?

把对方的原文贴过来，我会替换成对应的型号和数量。最后的问题请保留，它能帮你分辨真正要下单的买家。`,
  ],
];

const WELCOME = `可以的，我来帮你理清楚。做外贸开发时，我通常从三件事入手：

- **找到对的买家**：告诉我产品和目标市场，我会结合海关记录筛选正在进口的公司。
- **判断值不值得跟**：把公司名发给我，我来查它的规模、采购频率和风险。
- **把话说好**：开发信、报价跟进、异议回复，都可以交给我先写一版。

你可以直接说“帮我找德国的灯具进口商”，或者把手头的客户情况贴过来，我们从最要紧的一步开始。`;

/** Advice on the topics that exporters ask about, or an offer to help. */
export const general: Script = (reply, { text }) => {
  reply.step('理解问题', ['正在梳理你的需求']).ready();
  reply.wait(250).say([...WORDING, ...TOPICS].find(([words]) => words.test(text))?.[1] ?? WELCOME);
  return { intent: ['general'], kb_used: false };
};
