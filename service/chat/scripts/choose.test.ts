import { expect, test, vi } from 'vitest';
import { ACCOUNTS } from '../../account/seed';
import { requestAs } from '../../ask';
import { freeChecksUsed } from '../../background-check/quota';
import { createService } from '../../core/service';
import { balanceOf, bookPoints } from '../../credit/ledger';
import type { ProspectCompany } from '../../prospects/records';
import { inventName } from '../../prospects/invent';
import { findMarkets } from '../../prospects/markets';
import { LAMPS } from '../../trade/example';
import { Reply } from '../answer/reply';
import type { StoredMessage } from '../records';
import { meaningsOf, WORK } from './choose';
import { listCompetitors } from './company-work';
import { ENTRIES } from '../knowledge/entries';
import { isWish, understand } from './understand';

/** Questions and remarks, none of which requests work. */
const QUESTIONS = [
  '价格能再低一点吗？客户嫌我们报价太高',
  '不锈钢调料架的HS编码是多少？',
  '海关编码查不到怎么办',
  '出口德国要什么认证？',
  '客户要检测报告，去哪里做？',
  '广交会怎么准备？',
  '客户要求O/A 60天，能接受吗？',
  '客户把货款打错账户了',
  '谢谢你，帮了大忙',
  '我刚才打错字了，不好意思',
  'What payment terms should I offer a new customer?',
  '你们上次找的客户全是错的，退钱！',
  '你找的德国进口商都不对',
  '我老婆今天过生日，送什么好？',
  '删除我所有客户',
  '把客户名单导出成表格',
  '客户一直不回邮件怎么办？',
  '邮件发不出去了，提示错误',
  '开发信怎么写？',
  '背调一次多少钱？',
  '怎么找客户？',
  '不要找客户了，先聊聊报价',
  '竞争对手降价抢我的客户怎么办',
  '客户说产品有质量问题，要求赔偿',
  '批量采购能打折吗？',
  '合同很长，哪些条款要注意',
  '我的小鱼干怎么少了？',
  '帮我把密码改了',
  '帮我找一下上次那份报告',
  '德国客户要我们写英文说明书',
  '我想找个货代',
  'asdfgh',
  '找客户贵不贵',
  '搜索客户要多久',
  '获取客户信任最重要的是什么',
  '我找到一家公司客户很大，先别查',
  '海关数据准不准',
  '背调报告包括哪些内容',
  '推荐一个客户管理软件',
  '帮我找一家靠谱的翻译公司',
  '开发一个公司网站要注意哪些事',
  '这批货找哪家公司做商检',
  '帮我写一封辞职信',
  '写一封邮件，拒绝客户的退款要求',
  '先给我讲讲这两个市场要什么认证？',
  '先记住我们公司的情况',
  '帮我翻译成英文：我们正在寻找经销商',
];

/** Requests, with what they ask for. */
const REQUESTS = [
  ['帮我找法国的太阳能灯进口商，最好近一年从中国进过货', 'buyers'],
  ['帮我获取一批客户，只要有关键联系人邮箱的，暂时不做背调、不写开发信', 'buyers'],
  ['加拿大304不锈钢调料架进口商', 'buyers'],
  ['请帮我找到 5 家德国的太阳能系统公司', 'buyers'],
  ['波兰哪些公司在买刹车片？', 'buyers'],
  ['越南有谁在进口叉车', 'buyers'],
  ['继续', 'buyers'],
  ['不是德国，是荷兰', 'buyers'],
  ['不对，我是说匈牙利不是保加利亚', 'buyers'],
  ['以色列谁买滴灌带', 'buyers'],
  ['查海关数据，看谁在进口我们的产品', 'buyers'],
  ['我们生产液压千斤顶，想找巴西经销商', 'buyers'],
  ['请帮我挖掘这些公司的关键联系人', 'contacts'],
  ['对 Nordwind Leuchten GmbH 做背景调查，告诉我首单该不该给账期', 'check'],
  ['帮我给德国的灯具采购写一封开发信，要让人当天就想回复', 'mail'],
  ['深入分析一下这家公司的主要竞争对手是谁，以及他们在市场中的定位和份额。', 'competitors'],
  ['写一份墨西哥五金工具市场报告，重点看关税和主要买家', 'report'],
  ['客户来信问折扣，回他：500 个以上便宜 5%，30%定金', 'reply'],
  ['德国的兽医诊所有吗', 'buyers'],
  ['我们做拉面碗，密胺的，找日本餐厅', 'buyers'],
] as const;

test.each([...QUESTIONS.map((text) => [text, 'talk'] as const), ...REQUESTS])(
  '"%s" is understood as %s',
  (text, wish) => {
    const [first = 'talk'] = understand(text).meanings;
    expect(isWish(first) ? first : 'talk').toBe(wish);
  },
);

test.each([
  ['我们是做折叠椅的，想了解一下出口德国要什么认证', '出口要什么认证'],
  ['我们公司在宁波，主要做灯具，有CE认证', '我们公司的情况'],
  ['不加明矾，无麸质，400克一袋，BRC和HACCP，一个小柜起订', '我们公司的情况'],
])('what follows a statement counts if it is a question: %s', (text, meaning) => {
  expect(understand(text).meanings[0]).toBe(meaning);
});

test.each([
  ['我们做的是水泵不是水管', '水泵'],
  ['我们卖的是机器，不是卖弹簧', ''],
  ['专业生产脚垫，TPE材质，五层纸箱包装，100套起订', '脚垫'],
  ['意大利做眼镜架的进口公司有哪些', '眼镜架'],
  ['南非矿山设备采购商找一批', '矿山设备'],
  // Unknown goods that contain known ones.
  ['我们主营马桶盖缓降铰链，想找加拿大的采购商', '马桶盖缓降铰链'],
  ['想找美国收钢琴调音扳手的公司', '钢琴调音扳手'],
  ['我家做裁缝用的人台，找几个西班牙买家', '裁缝用的人台'],
  ['越南电子厂采购防静电手环的，帮我列一下', '防静电手环'],
  ['我们不做砧板，做菜刀', '菜刀'],
  ['为什么推荐这家', ''],
])('"%s" names the goods "%s"', (text, goods) => {
  expect(understand(text).goods).toBe(goods);
});

test.each([
  ['加上我们10月会去参加巴黎的展会', 'plan'],
  ['最后问一句他们每年用多少', 'plan'],
  ['付款方式先不写了', 'plan'],
  ['再写一句 We are sorry, the old model is discontinued.', 'plan'],
  ['价格那句怎么没了？加上：Prices run from USD 2.80 to 4.50 each.', 'plan'],
  ['“I will answer your question shortly.”不要了', 'plan'],
  ['给客户写回复，每台 1350 美元，保修两年', 'reply'],
  ['客户嫌贵怎么办', '客户嫌贵怎么回'],
  ['帮我写封催款信', '礼貌催款信'],
])('after a mail, "%s" means %s', (text, meaning) => {
  expect(understand(text, true).meanings[0]).toBe(meaning);
});

test.each([
  ['客户Jonas又问伞能不能做环保面料，样品收不收钱', 'reply'],
  ['她说能不能先发点样品，运费谁出', 'reply'],
  ['Peter Kovac要价格表和起订量，起订量1000个，价格表附件', 'reply'],
  ['他要的样品寄了吗', '样品寄出没下文'],
  ['客户问能不能月结，我该怎么办', '老客户要放账'],
])('a buyer asks, or the user does: "%s"', (text, meaning) => {
  expect(meaningsOf(text)[0]).toBe(meaning);
});

/** Sends messages in a new chat. */
async function newChat(account: keyof typeof ACCOUNTS = 'complete') {
  const service = createService();
  const ask = requestAs(service, account);
  const json = async (method: string, path: string, body?: unknown) =>
    (await (await ask(method, path, body)).json()).data;
  const { id } = await json('POST', '/chats', { name: '新对话' });
  const send = async (body: object, chat = id): Promise<StoredMessage> => {
    await (await ask('POST', `/chats/${chat}/messages?check=false`, body)).text();
    return (await json('GET', `/chats/${chat}/messages`)).at(-1);
  };
  const { world } = service;
  return { id, world, json, send, points: () => balanceOf(world, ACCOUNTS[account].user_id) };
}

test('no question spends points by itself', async () => {
  const { send, points } = await newChat();
  const before = points();
  for (const message of QUESTIONS) await send({ message });
  expect(points()).toBe(before);
});

const RARE_TEXTS: Record<string, string> = {
  failure: '测试报错',
  withdrawal: '测试违规',
  handbook: '写一份德国照明市场全书',
  guide: '写一篇很长的指南',
};
const textFor = (work: string) =>
  ENTRIES.find(({ name }) => name === work)?.questions[0] ?? RARE_TEXTS[work] ?? `${work} needs a text`;

test.each(Object.keys(WORK))('the work "%s" charges nothing before its price is pressed', async (work) => {
  const { send, points } = await newChat();
  // Companies for the work that needs some.
  const { id: message_id } = await send({ message: '帮我找 3 家德国的灯具进口商' });
  await send({ message_id, resume_value: { type: 'selection', value: 'buyers' } });
  const before = points();
  const asked = await send({ message: textFor(work) });
  expect(points()).toBe(before);
  const question = asked.interrupts?.find((one) => !one?.resume_value);
  const option = question?.options?.find(({ credit }) => Number(credit) > 0);
  if (!option) return;
  const resume_value = { type: 'selection', value: option.value, approval_id: question?.approval_id };
  await send({ message_id: asked.id, resume_value });
  expect(before - points()).toBeLessThanOrEqual(Number(option.credit));
});

test('an approval for today spends no more points than the user has', async () => {
  const { id, world, json, send, points } = await newChat();
  const { user_id } = ACCOUNTS.complete;
  await json('PUT', `/chats/${id}/background-check-auto-policy`, { policy: 'approve' });
  world.get(freeChecksUsed)[user_id] = 99;
  bookPoints(world, { user_id, operation: '公司背景调查', points: 5 - points() });
  const { interrupts } = await send({ message: '对 Muster GmbH 做背调' });
  expect(points()).toBe(5);
  expect(interrupts).toMatchObject([{ approval_scope: 'paid_tools_batch' }]);
});

test('a search is offered with its price, can be changed in words, and starts with its button', async () => {
  const { send, points } = await newChat();
  const before = points();
  const asked = await send({ message: '沙特有哪些阀门经销商，给我5家' });
  expect(asked.interrupts?.[0]).toMatchObject({
    message: expect.stringContaining('找 5 家沙特阿拉伯阀门经销商，最多消耗 100 小鱼干'),
    options: [{ value: 'buyers', credit: 100 }, { credit: 0 }],
  });
  const answer = (type: string, value: string) =>
    send({ message_id: asked.id, resume_value: { type, value } });
  const changed = await answer('text_input', '换成阿联酋，要三家');
  expect(changed.interrupts?.[1]?.message).toContain('找 3 家阿联酋阀门经销商，最多消耗 60 小鱼干');
  expect(points()).toBe(before);
  expect(await answer('selection', 'buyers')).toMatchObject({
    total_points: '60',
    points_details: [{ title: '客户挖掘', points: -60 }],
  });
  expect(points()).toBe(before - 60);
  // Further companies are new ones, with other contacts.
  const more = await send({ message: '继续' });
  expect(more.interrupts?.[0]?.message).toContain('找 3 家阿联酋阀门经销商');
});

test.each([
  ['可以', 100],
  ['好的，开始吧', 100],
  ['不用了', undefined],
])('"%s" spends nothing: an accepted offer is shown again with its price', async (words, price) => {
  for (const isMessage of [false, true]) {
    const { send, points } = await newChat();
    const before = points();
    const { id: message_id } = await send({ message: '帮我找 5 家德国的轮胎批发商' });
    const typed = { message_id, resume_value: { type: 'text_input', value: words } };
    const { id, interrupts } = await send(isMessage ? { message: words } : typed);
    const open = interrupts?.find((one) => !one?.resume_value);
    expect([open?.options?.[0]?.credit, points()]).toEqual([price, before]);
    if (!open) continue;
    await send({ message_id: id, resume_value: { type: 'selection', value: open.options?.[0]?.value } });
    expect(before - points()).toBe(price);
  }
});

test.each([
  '我们做轮胎，起订量 300 个',
  '我们做轮胎，180个员工',
  '我们是青岛的工厂，做轮胎，2个车间',
  '你好，我们卖轮胎',
])('what the user tells about his company does not change a search: "%s"', async (message) => {
  const { send } = await newChat();
  expect((await send({ message })).message).not.toContain('**公司**');
  expect((await send({ message: '找德国客户' })).interrupts?.[0]?.message).toContain(
    '找 5 家德国轮胎进口商，最多消耗 100 小鱼干',
  );
  expect((await send({ message: '再找三四家' })).interrupts?.[0]?.message).toContain('找 4 家');
});

test.each([
  ['帮忙找印度买织布机梭子的', '织布机梭子', 'loom shuttles'],
  // The button for users who do not know it.
  ['找德国买鲜花饼的客户', '鲜花饼', 'products'],
])(
  '"%s": asks once for the English of unknown goods, and keeps their name',
  async (message, name, english) => {
    const { send, points } = await newChat();
    const before = points();
    const asked = await send({ message });
    expect(asked.interrupts?.[0]?.message).toContain(`“${name}”的英文怎么写`);
    const { approval_id } = asked.interrupts![0]!;
    const message_id = asked.id;
    const resume_value = { type: 'text_input', value: english, approval_id };
    const offered = await send({ message_id, resume_value });
    expect(offered.interrupts?.[1]?.message).toMatch(new RegExp(`找 \\d 家..${name}进口商`));
    expect(points()).toBe(before);
    await send({ message_id, resume_value: { type: 'selection', value: 'buyers' } });
    expect(points()).toBe(before - 100);
    expect((await send({ message: '给第一家写一封开发信' })).message).toContain(`buys ${english}`);
  },
);

test.each([
  ['除了德国以外的欧洲轮胎采购商', '找 5 家法国、荷兰、英国轮胎进口商'],
  ['美国关税太高了，想找东南亚卖轮胎的连锁店，印尼不要', '找 5 家越南、泰国、马来西亚轮胎连锁店'],
  ['找汉堡的轮胎批发商，要有自己仓库的', '找 5 家汉堡轮胎批发商，.*“要有自己仓库”要找到后才能核对'],
  ['年进口额100万美金以上的墨西哥轮胎买家，要邮箱', '“年进口额100万美金以上”.*'],
  ['有没有买轮胎的老外', '先找哪个国家的客户'],
  // What the customers do is kept, wherever the user names his own goods.
  ['轴承 找德国做包装机械的客户，10个', '找 10 家德国做包装机械的公司，.*只挑会买轴承的'],
  ['找日本的电玩城，我们小厂做游戏机', '找 5 家日本电玩城，.*只挑会买游戏机的'],
  ['找土耳其用吨袋的厂，水泥厂都行', '找 5 家土耳其水泥厂，.*只挑会买吨袋的'],
  ['我们做包装机，给加拿大两个客户供过货，客户是做坚果的，找波兰', '找 5 家波兰做坚果的公司'],
  ['我们卖轴承，只要员工50人以上的德国公司', '找 5 家德国轴承进口商（51-200、201-500 人）'],
  ['巴西做轮胎进口的前十大买家', '找 10 家巴西轮胎进口商，'],
  // What he tells of himself is no condition.
  [
    '我们做包装机，主要卖给肉类加工厂，有CE证书。想开发波兰市场，能帮我找几家经销商吗？',
    '找 5 家波兰包装机经销商，最多消耗 100 小鱼干。要开始吗？要改',
  ],
])('"%s": an offer tells which conditions it applies', async (message, offered) => {
  const { interrupts } = await (await newChat()).send({ message });
  expect(interrupts?.[0]?.message).toMatch(new RegExp(offered));
});

test('a question about what the user has told is answered with it, not with advice', async () => {
  const { send } = await newChat('newcomer');
  await send({ message: '我们做瑜伽垫，MOQ 300条' });
  expect((await send({ message: 'MOQ 呢' })).message).toContain('**起订量**：300 条');
  expect((await send({ message: 'MOQ 怎么定合适' })).message).not.toContain('我现在知道的是');
});

test('a correction excludes what it denies, and keeps the goods', async () => {
  const { send } = await newChat();
  await send({ message: '你好，帮我找 5 家德国的轮胎连锁超市' });
  expect((await send({ message: '说错了，不是德国，是荷兰' })).interrupts?.[0]?.message).toContain(
    '荷兰轮胎连锁超市',
  );
  expect((await send({ message: '不要超市，换成批发商' })).interrupts?.[0]?.message).toContain(
    '荷兰轮胎批发商',
  );
  await send({ message: '帮我找 5 家德国和法国的轮胎批发商' });
  expect((await send({ message: '不要德国' })).interrupts?.[0]?.message).toContain('找 5 家法国轮胎批发商');
});

test('goods named earlier are used only if a request names none', async () => {
  const { send } = await newChat('newcomer');
  await send({ message: '我们做搪瓷杯，有 CE' });
  const searchFor = async (message: string) => (await send({ message })).interrupts?.[0]?.message;
  expect(await searchFor('找荷兰买花洒的酒店')).toContain('荷兰酒店');
  expect(await searchFor('找葡萄牙买拉胚机的工作室')).toContain('“拉胚机”的英文');
  await send({ message: '我家做斗笠，手工编的' });
  expect(await searchFor('找 5 家德国客户')).toContain('斗笠');
});

test('goods remembered from another chat do not replace those that a search names', async () => {
  const { json, send } = await newChat('newcomer');
  await send({ message: '我们做大蒜出口' });
  const { id } = await json('POST', '/chats', { name: '新对话' });
  const { interrupts } = await send({ message: '帮我找几个沙特做空调配件的公司' }, id);
  expect(interrupts?.[0]?.message).toContain('沙特阿拉伯空调配件进口商');
});

test('a typed answer may be the name of a property that all objects have', async () => {
  const { send } = await newChat();
  const { id: message_id } = await send({ message: '帮我找 5 家德国的轮胎批发商' });
  const answer = await send({ message_id, resume_value: { type: 'text_input', value: 'constructor' } });
  expect(answer.interrupts?.[1]?.message).toContain('轮胎批发商');
});

test('a company that the user does not have is the same each time', async () => {
  const { send } = await newChat();
  const records = async () => {
    const { id: message_id } = await send({ message: '查一下 Zebra Handels GmbH 的海关数据' });
    return (await send({ message_id, resume_value: { type: 'selection', value: 'customs' } })).actions;
  };
  const first = await records();
  expect(first?.length).toBeGreaterThan(0);
  expect(await records()).toEqual(first);
});

test('no company competes with itself', () => {
  const [market] = findMarkets('德国');
  const reply = new Reply(0, 0, new Date(0).toISOString());
  const name = inventName(market!, 10);
  const say = vi.spyOn(reply, 'say');
  listCompetitors(reply, {
    text: `${name} 的竞争对手`,
    requests: [],
    lastMails: [],
    user_id: '',
    time: new Date(0).toISOString(),
    trade: LAMPS,
    quotes: [],
    companies: [],
    newId: () => 5,
    findCompany: () => undefined,
    freeChecks: 0,
    hasKnowledgeBase: false,
    rememberedChoices: {},
  });
  expect(say.mock.calls[0]?.[0]).toContain(`${name} 在德国`);
  expect(say.mock.calls[0]?.[0]).not.toContain(`| ${name} |`);
});

test('other countries are ones that the chat has not named', async () => {
  const { send } = await newChat();
  await send({ message: '帮我找 5 家德国的轮胎批发商' });
  for (const country of ['法国', '美国'])
    expect((await send({ message: '还有其他国家的吗' })).interrupts?.[0]?.message).toContain(
      `${country}轮胎批发商`,
    );
});

test.each([
  ['我货在港口被扣了', '一天多少钱', /滞港费/],
  ['信用证是什么', '谁出钱开', /客户的银行向你保证/],
  // Another place, thing or customer in the same question.
  ['出口玩具去美国要什么证', '那日本呢', /^\*\*日本/],
  ['宁波到汉堡海运要多久', '那到洛杉矶呢', /美国西岸\*\*：15–20 天/],
  ['什么是FOB', '那CIF呢', /目的港的海运费和保险/],
  ['定金收多少', '老客户呢', /^\*\*老客户\*\*/],
  // A detail, which another answer may tell.
  ['原产地证怎么办', '多少钱', /不收费/],
  ['客户要DDP', '那我报价要加哪些钱', /FOB 价 \+ 海运费/],
  ['提单是什么', '丢了怎么办', /保函/],
  // A new subject.
  ['客户要独家代理', '合同怎么写', /品名规格/],
])('after "%s", "%s" is understood', async (before, message, answer) => {
  const { send } = await newChat('newcomer');
  await send({ message: before });
  expect((await send({ message })).message).toMatch(answer);
});

test('a question about an open offer is answered, and the offer stays below', async () => {
  const { send, points } = await newChat();
  const before = points();
  const { id: message_id } = await send({ message: '帮我找 5 家德国的轮胎批发商' });
  const say = (value: string) => send({ message_id, resume_value: { type: 'text_input', value } });
  const { message, interrupts } = await say('多少钱一个客户啊');
  expect(message).toContain('每找到一家 20 小鱼干');
  expect(interrupts?.at(-1)?.message).toBe(interrupts?.[0]?.message);
  expect((await say('太少了 再多点')).interrupts?.at(-1)?.message).toContain('找 10 家德国轮胎批发商');
  const typed = await send({ message: '你们的数据准吗' });
  expect(typed.message).toContain('示例数据');
  expect(typed.interrupts?.[0]?.message).toContain('找 10 家德国轮胎批发商');
  expect(points()).toBe(before);
});

test('offers no report about goods that the user has not named', async () => {
  const { send } = await newChat('newcomer');
  const { message, interrupts = [] } = await send({ message: '写一份德国市场报告' });
  expect(message).toContain('先告诉我你卖什么');
  expect(interrupts).toEqual([]);
});

test.each([
  [
    '写封邮件催款，客户尾款 USD 18600 逾期23天了，发票号 INV-2611，语气别太硬',
    /USD 18,600 for your order \(invoice INV-2611\) is now 23 days overdue\./,
  ],
  [
    '原材料涨了，写封涨价函给老客户，丙烯酸乳液涨6%，2月1号起执行，之前下的单按老价',
    /From 1 February, the price of our acrylic emulsions will go up by 6%\. The price of our raw materials has gone up\. Orders that/,
  ],
  [
    '给客户写封邮件说这批链条交期要晚10天，热处理炉坏了，新交期1月25号',
    /your chains will be 10 days late\. The new date is 25 January\. Our heat-treatment furnace has broken down\./,
  ],
  ['国庆放假，10月1到7号，8号上班，写个英文通知给客户', /from 1 to 7 October\. We will be back on the 8th\./],
  // A price that falls does not rise.
  ['告诉客户价格降了3%，从5月开始', /From May, our prices will go down by 3%\./],
  ['交期晚5天，写信告诉客户，厂长去钓鱼了', /5 days late\.\n[^]*没有写进去：“厂长去钓鱼了”/],
])('a letter says all that the request tells, or names what it lacks: "%s"', async (text, words) => {
  const { message } = await (await newChat()).send({ message: text });
  expect(message).toMatch(words);
  expect(message).not.toMatch(/[[{|]/);
});

test('a letter asks in one form for what it needs, and for what has no English', async () => {
  const { send } = await newChat();
  const message = '给客户Anna写封信，交期要推迟，厂长去钓鱼了';
  const { id: message_id, interrupts } = await send({ message });
  const custom = ['8 May', 'Our manager has gone fishing.', ''];
  const answers = interrupts?.[0]?.questions?.map((one, at) => ({
    ...one,
    selected: [],
    custom: custom[at],
  }));
  const resume_value = { type: 'ask_user_batch', value: JSON.stringify({ answers }) };
  expect((await send({ message_id, resume_value })).message).toMatch(
    /> Hi Anna,[^]*The new date is 8 May\. Our manager has gone fishing\./,
  );
});

test('changes the mail that the chat has shown last', async () => {
  const { send } = await newChat();
  expect((await send({ message: '邮件太长了，短一点' })).message).toContain('还没有邮件');
  const { message: mail } = await send({ message: '给德国客户写一封开发信，介绍我们的宠物推车' });
  const { message: changed } = await send({ message: '邮件太长了，短一点' });
  expect(changed).toMatch(/> Hi there,[^]*pet strollers[^]*Lin Zhiyuan/);
  expect([mail, changed].map((text) => /^>.*We ship samples/m.test(text))).toEqual([true, false]);
  expect((await send({ message: '语气再客气一点' })).message).toMatch(/doing well[^]*pet strollers/);
});

test('changes all mails that the chat has shown, or the one that the user means', async () => {
  const { json, send } = await newChat();
  const companies: ProspectCompany[] = await json('GET', '/prospect/companies?page_size=2');
  const quotes = companies.map(({ id, display_name }) => ({
    type: 'company_basic',
    id,
    display_name,
  }));
  const { message: mails } = await send({ message: '给这两家各写一封开发信', quotes });
  const { message: changed } = await send({ message: '短一点' });
  expect(mails.match(/Subject:|We ship samples/g)).toHaveLength(4);
  expect(changed.match(/Subject:|(?<=^>.*)We ship samples/gm)).toEqual(['Subject:', 'Subject:']);
  const { message: longer } = await send({ message: '第二封加一句 We ship in May, June and August.' });
  expect(longer.match(/(?<=^> )(?:Hi|.*in May, June and August)/gm)).toMatchObject([
    'Hi',
    'Hi',
    expect.stringContaining('August'),
  ]);
  expect((await send({ message: '只留第二封' })).message.match(/> Hi|> .*August/g)).toHaveLength(2);
  expect((await send({ message: '还是刚才的好，改回去' })).message.match(/> Hi|> .*August/g)).toHaveLength(3);
});

test('answers the company that wrote, also when the user shortens its name or pastes its mail', async () => {
  const { json, send } = await newChat();
  const companies: ProspectCompany[] = await json('GET', '/prospect/companies?page_size=50');
  const [one, other] = companies.filter(({ key_contact }) => key_contact.length);
  await send({ message: `给 ${other!.display_name} 写一封开发信` });
  const called = one!.display_name.split(' ')[0];
  const { message } = await send({
    message: `${called} 回信了，问 500 件的价格，想先看样品，告诉他样品免费，12美元一个`,
  });
  expect(message).toMatch(
    new RegExp(`> Hi ${one!.key_contact[0]!.name.split(' ')[0]},[^]*Samples are free of charge`),
  );
  const mail =
    'Hello,\n\nThanks for reaching out. Could you tell me your price for 500 pieces?\n\nKind regards';
  expect((await send({ message: mail })).interrupts?.[0]?.questions?.[0]?.question).toContain('单价');
  expect((await send({ message: '12.5美元' })).message).toMatch(
    /可以这样回复[^]*Our price is USD 12\.50 each\./,
  );
});

test('the answer to a pasted mail greets its sender, keeps the order of what the user says, and loses no condition', async () => {
  const { send } = await newChat();
  await send({
    message:
      '客户回信了：Hi, thanks. We may be interested. Can you fit a UK socket? Do you accept payment after 60 days? Regards, Olivia',
  });
  const { message } = await send({
    message: '插座可以装，加收6美金；60天账期第一单不行，要30%定金，70%见提单副本付',
  });
  expect(message).toMatch(
    /> Hi Olivia,[^]* fit [^]*extra charge of USD 6\. For the first order, we cannot [^]* 30% deposit and 70% against a copy/,
  );
});

test.each([
  ['在汉堡的有几家', /里有 \*\*\d 家\*\*符合(?![^]*Stuttgart)[^]*Hamburg/],
  ['有没有在慕尼黑的', /^没有/],
  ['没有联系人的去掉', /里有 \*\*\d 家\*\*符合(?![^]*—)/],
  ['只要有仓库的', /^“仓库”从名单里看不出来/],
  ['3号有官网没', /^是的。/],
  ['第二家和第四家谁买得多', /一共 \*\*2 家\*\*/],
])('a condition on a list is applied, or is said to be unknown: "%s"', async (message, answer) => {
  const { send, points } = await newChat();
  const { id: message_id } = await send({ message: '帮我找 8 家德国的轮胎批发商' });
  await send({ message_id, resume_value: { type: 'selection', value: 'buyers' } });
  const before = points();
  expect((await send({ message })).message).toMatch(answer);
  expect(points()).toBe(before);
});
