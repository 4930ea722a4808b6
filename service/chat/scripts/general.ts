import { certificatesText, deliveryTimesInEnglish } from '../../trade/sentences';
import type { Trade } from '../../trade/example';
import type { AnswerScript } from './script';

type Topic = [words: RegExp, answer: string | ((trade: Trade) => string)];

const TOPICS: Topic[] = [
  [
    /付款|信用证|T\/T|O\/A|账期|定金|货款/i,
    `首单建议不要一次放开账期，按金额分三档来谈：

| 订单金额 | 建议方式 | 原因 |
| --- | --- | --- |
| 1 万美元以内 | 30% 预付 + 70% 发货前 | 流程最短，买家也容易接受 |
| 1–5 万美元 | 30% 预付 + 70% 见提单副本 | 货权仍在你手里 |
| 5 万美元以上 | 即期信用证 | 银行信用代替商业信用 |

对方坚持 O/A 30 天时，可以先投保出口信用险，把保费（约 0.5%–0.8%）写进报价，并约定**连续两单按时付款后**再放开账期。需要的话，我可以把这段话写成给买家的英文邮件。`,
  ],
  [
    /HS ?编码|海关编码|税号|关税|税率/i,
    ({ goods: [{ name, hsCode }] }) =>
      `${hsCode ? `${name}通常归在 **${hsCode}** 下面` : `${name}的编码要看材质和用途`}，最后两到四位各国不同。报关前请核对两点：

1. **材质和用途**：材质决定章节，成套销售时按主要部件归类。
2. **目的国的编码**：把前六位告诉买家，让他的报关行给出完整编码和税率。

拿不准时，可以向海关申请归类预裁定，结果三年有效。`,
  ],
  [
    /认证|证书|RoHS|CE\b|ENEC|合规|标准|检测报告/i,
    (trade) =>
      `出口${trade.goods[0].name}，先按目的国列三类文件：

1. **安全检测报告**：由买家认可的机构出具，型号要和装箱单一致。
2. **材料声明**：欧盟看 REACH 或 RoHS，接触食品的还要食品级检测。
3. **标签和说明书**：当地语言，写明进口商和可回收标识。

${certificatesText(trade) ? `你的资料里 ${certificatesText(trade)}，可以随报价一起发。` : '手上还没有证书时，先问买家要哪几份，再去送检。'}还在办理的，只写预计时间，不要写“已通过”。`,
  ],
  [
    /物流|海运|空运|交期|运费|清关|查验|货代|FOB|CIF/i,
    `从中国发往欧洲，目前可以这样安排：

- **整柜海运**：约 32–38 天，适合 15 立方米以上的订单。
- **中欧班列**：约 18–22 天，运费大约是海运的 1.6 倍。
- **空运**：5–7 天，只建议用于样品或补货。

报交期时把**生产、订舱、航程、清关**四段分开写，并各留 2–3 天余量。FOB 只报到装船，CIF 要加上海运费和保险。`,
  ],
  [
    /展会|广交会|名片/,
    ({ goods: [{ name }] }) =>
      `展会按三段准备：

1. **展前两周**：给想见的买家各发一封短信，说明展位和要看的${name}新款。
2. **现场**：每张名片背后写一句对方问了什么，当天拍照存下来。
3. **展后 48 小时**：要过报价的先发，聊过产品的第二天发，只换名片的下周再问候。

名片可以在「客户背调」里直接上传识别。`,
  ],
  [
    /样品|打样|起订|MOQ/i,
    `样品可以免费，运费请对方承担，并写明**首单抵扣**。起订量不够时不要直接拒绝：加一笔开机费，或者让对方混装几个现成的型号。`,
  ],
  [
    /质量|赔偿|破损|索赔|道歉|(?:客户|买家)投诉|发霉|生锈/,
    `先稳住对方，再谈责任：

1. **当天回复**：说明已经收到，并请对方发照片、批次号和数量。
2. **两天内给方案**：补发、下单抵扣或部分退款，给两个让对方选。
3. **写明改进**：哪一步出了问题，下一批怎么避免。

把对方的原文贴过来并说“帮我写一封回复”，我可以先起草一版。`,
  ],
  [
    /异议|太贵|价格|报价|谈判|折扣|打折|便宜|汇率/,
    `买家说“太贵”时，先弄清楚他在和谁比，再决定让不让价。可以按这个顺序回应：

1. **确认比较对象**：对方的价格是否包含同样的材料、包装和质保。
2. **换一种降价方式**：数量到 1,000 件降 3%，或改用简单包装，而不是直接降单价。
3. **给出期限**：报价有效期写 15 天，并说明原材料的变动。

一句可以直接用的话：

> We can reach your target price at 1,000 pcs without touching the material or the warranty. Would that volume work for you?`,
  ],
  [
    /开发信|不回|没回|没有回复|垃圾(?:箱|邮件)|邮件.*(?:怎么|如何)/,
    `开发信只做三件事：第一句说对方，第二句给一个能验证的数字，最后问一个用“是”就能回答的问题。没有回音时，隔 4 个工作日换一个新理由再写，最多三封。

要我写的话，告诉我收件公司，例如“给 Nordwind Handels GmbH 写一封开发信”。`,
  ],
  [
    /独家|代理权|总代/,
    `独家代理可以给，但要先换来承诺：

1. **先试单**：做满两单再谈独家，不要在第一封邮件里答应。
2. **写明最低采购量**：按年约定，没有达到就自动变成普通代理。
3. **限定范围**：只给一个国家或一条渠道，期限一年。`,
  ],
  [
    /(?:来|看|参观|验)(?:我们)?(?:的)?(?:工厂|厂)/,
    `客户来厂，准备好三样东西就够了：

1. **现场**：样品间放他问过的型号，生产线上留一批正在做的货。
2. **资料**：营业执照、认证原件、近期的检验记录，各备一份英文件。
3. **当天的结论**：离开之前把数量、价格和交期写在一页纸上，双方各留一份。`,
  ],
  [
    /竞争|对手|同行/,
    `同行降价时，先留住老客户：主动告诉他们下一批的交期和新款，比跟着降价有用。再找一个对手做不到的点，例如小批量混装或更快出样，写进报价单的第一行。`,
  ],
  [
    /(?:找|搜索).*(?:客户|买家)|客户.*少|靠谱|可信|背调|背景调查/,
    ({ goods: [{ name }] }) =>
      `在这里可以直接让我做：

- **找客户**：说出产品和国家，例如“帮我找 5 家德国的${name}进口商”。每家 20 小鱼干，找到才收。
- **背调**：说“对某某公司做背调”，开始之前会先告诉你要花多少。

只是提问不花小鱼干。`,
  ],
];

/** Topics other than trade. */
const OTHER_TOPICS: Topic[] = [
  [
    /退款|退钱|(?<!客户|买家)投诉|都不对|全是错|太差|骗|垃圾(?!箱|邮件)|差评/,
    `很抱歉，结果没有帮上忙。请告诉我是哪几家不对、错在哪里，我会按新的条件重新筛选；这一次回复不消耗小鱼干。

要申请退还小鱼干，请点左下角的「客服」，写上这个对话的名字。`,
  ],
  [
    /删|清空|导出|密码|退订|注销|取消订单|改名|小鱼干|余额/,
    `这件事我在对话里不能替你做，也没有改动任何数据。可以这样操作：

- **删除、导出客户**：打开「客户」，勾选公司，再用列表上方的按钮。
- **账号与密码**：点左下角的头像，打开设置。
- **小鱼干明细**：在会员页里，每一笔都能看到用在哪里。`,
  ],
  [/谢谢|感谢|辛苦|多谢|thanks|thank you/i, '不客气。接下来想找客户、查公司或写邮件，直接告诉我就行。'],
  [
    /打错|写错|错字|发错|点错|手滑/,
    '没关系，刚才那句不算。把想问的重新发一遍就好；如果上一条已经开始工作，可以先按停止。',
  ],
  [/翻译/, '可以。把要翻译的原文贴在下一条消息里，并说明给谁看。合同和报价里的数字、型号请再自己核对一遍。'],
];

const WORDING_TOPICS: Topic[] = [
  [
    /文案|润色|语气/,
    `可以。把原文贴在这条消息后面，我会按三步来改：

1. **先删**：去掉 high quality、best price 这类没有信息量的词。
2. **再换**：把形容词换成数字，例如“交货快”改成“30 天交货”。
3. **后排**：买家最关心的一句放到最前面。

举个例子：

> 原文：We are a professional manufacturer with excellent quality.
>
> 改后：We ship 40,000 pieces a month. Last year, 3 in 1,000 came back.

改后的两句都能被验证，读的人会自己得出“专业”和“质量好”的结论。`,
  ],
  [
    /询盘/,
    (trade) => `回复询盘最重要的是**快**和**具体**，可以先用这个版本：

> Hi,
>
> Thank you for your enquiry. Yes, we can supply this model. ${deliveryTimesInEnglish(trade)} The price list and test reports are attached.
>
> Which quantity and delivery port should I quote for?

把对方的原文贴过来，我会替换成对应的型号和数量。最后的问题请保留，它能帮你分辨真正要下单的买家。`,
  ],
];

const WELCOME = ({ goods: [{ name }] }: Trade) => `在这里可以帮你做三件事：

- **找到对的买家**：告诉我产品和目标市场，我会结合海关记录筛选正在进口的公司。
- **判断值不值得跟**：把公司名发给我，我来查它的规模、采购频率和风险。
- **把话说好**：开发信、报价跟进、异议回复，都可以交给我先写一版。

你可以直接说“帮我找德国的${name}进口商”。在你这样说之前，我不会开始任何要花小鱼干的工作。`;

/** Greetings and questions about the assistant; they get a welcome without an apology. */
const GREETING = /^(?:你好|您好|hi|hello|在吗|嗨)|你是谁|你叫|你(?:能|会|可以)(?:做|帮)/i;

const ENGLISH_WELCOME = `I can help you in three ways:

- **Find buyers**: "Find 5 importers of kitchenware in Germany"
- **Check a company**: "Do a background check on Nordwind Handels GmbH"
- **Write mails**: "Write an email to a new buyer"

For a first order, 30% deposit and 70% before shipment is the usual and safest way to be paid. Questions like this one cost nothing.`;

/** Free advice on common export topics, or an overview of what the assistant can do. */
export const giveAdvice: AnswerScript = (reply, { text, trade }) => {
  const isEnglish = !/\p{sc=Han}/u.test(text) && /[a-z]{2,} [a-z]{2,}/i.test(text);
  const answer = [...WORDING_TOPICS, ...OTHER_TOPICS, ...TOPICS].find(([words]) => words.test(text))?.[1];
  const welcome = `${GREETING.test(text) ? '我是你的外贸助手，' : '这一句我还答不好，就不乱说了。'}${WELCOME(trade)}`;
  reply.step('理解问题', ['正在梳理你的需求']).endSteps();
  reply
    .wait(250)
    .say(isEnglish ? ENGLISH_WELCOME : typeof answer === 'function' ? answer(trade) : (answer ?? welcome));
  return { intent: ['general'], kb_used: false };
};
