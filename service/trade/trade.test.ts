import { expect, test } from 'vitest';
import { accountOf, ACCOUNTS } from '../account/seed';
import { acceptingOffers, fillIn, requestAs } from '../ask';
import type { StoredMessage } from '../chat/records';
import { factTyped } from '../chat/scripts/letter';
import { frozenClock, MINUTE } from '../core/clock';
import { createService } from '../core/service';
import { claimInEnglish } from './claims';
import { findGoodsIn, findStatedGoods } from './find-goods';
import { goodsByName, englishName } from './goods';
import { readTrade } from './read-trade';

test.each([
  ['帮我找德国的竹制餐具进口商，要 5 家', '竹制餐具', 'Bamboo tableware'],
  [
    '304不锈钢调料架、锅盖架，加拿大，找 5 家进口商',
    '304不锈钢调料架、锅盖架',
    /^304 stainless steel spice racks/,
  ],
  ['帮我挖掘潜在客户，行业和地区信息如下：液压接头，德国和波兰', '液压接头', 'Hydraulic fittings'],
  ['给 Nordwind Handels GmbH 写一封开发信，推荐我们的宠物推车', '宠物推车', 'Pet strollers'],
  ['我们做大蒜，帮我找印尼的服装厂', '大蒜', 'Garlic'],
  ['找美国的尤克里里和民谣吉他进口商', '尤克里里、民谣吉他', 'Ukuleles and acoustic guitars'],
  ['尤克里里MOQ 200把，找 5 家进口商', '尤克里里', 'Ukuleles'],
  ['你好，我们是惠州的弦韵乐器厂，做尤克里里，想找海外客户', '尤克里里', 'Ukuleles'],
  ['找买不锈钢的洗菜盆的客户', '不锈钢的洗菜盆', /^Stainless steel/],
  ['我们做铜制水龙头', '铜制水龙头', 'Brass taps'],
  ['我们做真空不锈钢保温杯', '真空不锈钢保温杯', 'Stainless steel vacuum flasks'],
  // Unknown goods keep the user's words, as do those whose English depends on their use.
  ['我们做水晶桶', '水晶桶', '水晶桶'],
  ['找俄罗斯的鲜花饼经销商', '鲜花饼', '鲜花饼'],
  ['我们做矿山支架', '矿山支架', '矿山支架'],
  ['我们做花椒油辣椒酱的', '花椒油辣椒酱', '花椒油辣椒酱'],
  ['Find 5 importers of hydraulic fittings in Germany', 'hydraulic fittings', 'Hydraulic fittings'],
  ['帮我找德国的灯具进口商', '灯具', 'LED luminaires'],
  ['我们做 LED 灯具，找德国的进口商', 'LED 灯具', 'LED luminaires'],
])('finds the goods in "%s": %s', (text, name, english) => {
  expect(findGoodsIn(text)).toMatchObject({
    name,
    english: typeof english === 'string' ? english : expect.stringMatching(english),
  });
});

test.each([
  ['大米', '25公斤一袋', 'Our rice comes in 25 kg bags.'],
  ['保温杯', '手柄是再生塑料做的', 'The handles are made of recycled plastic.'],
  ['保温杯', '出口到德国和法国', 'We export to Germany and France.'],
  ['种子', '发芽率92%以上', 'Our seeds have a germination rate of at least 92%.'],
  ['石膏线', '不开裂不发黄', 'Our plaster cornices do not crack and do not turn yellow.'],
  ['保温杯', '新盖子明天DHL免费寄过去', 'I will send you new lids free of charge by DHL tomorrow.'],
  ['保温杯', '条形码客户提供就行', 'Please provide the barcodes.'],
  ['保温杯', 'CE有CB在办', 'We hold CE certification, and CB certification is in progress.'],
  // Each lacks or adds something that changes a known claim.
  ['保温杯', '电源线两米五', undefined],
  ['保温杯', '想做德国市场', undefined],
  ['保温杯', '客户要FSC认证', undefined],
])('writes about %s "%s": %s', (name, clause, english) => {
  expect(claimInEnglish(clause, { goods: [goodsByName(name)], englishNames: [] })).toBe(english);
});

test.each([
  '请帮我针对以上公司定制对应的开发信',
  '按当前配置先找一批客户',
  '我们做到了',
  '分析一下 Bluefjord AS 公司',
])('finds no goods in "%s"', (text) => expect(findGoodsIn(text)).toBeUndefined());

test('goods are those for sale, not the tools and accessories that a user also has', () => {
  expect(findStatedGoods('我们厂做了15年拖鞋，有自己的模具')?.name).toBe('拖鞋');
});

test('reads goods, markets and company facts from documents, but not the goods of a customer', () => {
  const pages = [
    {
      path: '/wiki/a.md',
      text: '# 公司简介\n\n安吉竹韵竹制品有限公司位于浙江安吉的工业园，2012年成立，现有员工160人。\n主要产品：竹制餐具、竹砧板。\n产品主要出口日本和德国，已通过FSC认证，BSCI验厂正在办理中。\n打样5-7天，大货交期35天左右。',
    },
    {
      path: '/wiki/b.md',
      text: '| 竹韵 2026 报价单 |  |  |\n| --- | --- | --- |\n| 品名 | FOB宁波(USD) | 起订量(套) |\n| 竹制沙拉碗 | 4.6 | 500 |\n\n| 产品 | 客户 |\n| --- | --- |\n| 花瓶 | Sol SA |',
    },
  ];
  const trade = readTrade(pages);
  expect(trade).toMatchObject({
    company: '安吉竹韵竹制品有限公司',
    facts: { founded: '2012', employees: '160', sampleDays: '5-7', leadDays: '35', moq: '500 套' },
    certificates: { held: ['FSC'], pending: ['BSCI'] },
  });
  expect(trade?.goods.map(({ name }) => name)).toEqual(['竹制餐具', '竹砧板', '竹制沙拉碗']);
  expect(trade?.markets.map(({ name }) => name)).toEqual(['日本', '德国']);
});

test('reads plain notes without colons, and promises no certificate that is still being made', () => {
  const text = '主要做渔线轮和鱼竿，大货30到35天。\n有ISO9001，REACH报告正在做。\n联系人 Kevin Sun';
  const trade = readTrade([{ path: '/wiki/a.md', text }]);
  expect(trade).toMatchObject({
    goods: [{ name: '渔线轮' }, { name: '鱼竿' }],
    certificates: { held: ['ISO 9001'], pending: ['REACH'] },
    facts: { contact: 'Kevin Sun' },
  });
});

test('ignores nicknames of places and dates above a price list, and lists a category before its examples', () => {
  const trade = readTrade([
    {
      path: '/wiki/a.md',
      text: '我们坐落于“中国竹乡”安吉县，一直生产摇蜜机、蜂箱等养蜂器具（beekeeping equipment），出口波兰。\n库存 7 天交货，订做 25 天。\n联系人：沈佳怡 Joy Shen',
    },
    {
      path: '/wiki/b.md',
      text: '| 日期：2026-01-08 |  | 有效期30天 |\n| --- | --- | --- |\n| 品名 | FOB上海 | MOQ(套) |\n| 防蜂服 | 12.5 | 100 |',
    },
  ]);
  expect(trade?.facts).toMatchObject({ city: '安吉', leadDays: '25', contact: 'Joy Shen', moq: '100 套' });
  expect(trade?.goods.map(({ name }) => name)).toEqual(['养蜂器具', '摇蜜机', '蜂箱', '防蜂服']);
  // Mails to foreign buyers must not contain Chinese words.
  expect(englishName(goodsByName('养蜂器具、鲜花饼'), trade?.goods)).toBe('beekeeping equipment');
  expect(englishName(goodsByName('鲜花饼'), trade?.goods)).toBe('products');
  expect(englishName(goodsByName('竹 chairs'))).toBe('bamboo chairs');
});

test.each([
  [
    '主要生产手工羊毛地毯、挂毯，位于青海省西宁市，20平方米起订，交期45天。',
    ['手工羊毛地毯', '挂毯'],
    '20 平方米',
  ],
  ['专注于自动喂食器二十年、位于深圳市、支持OEM定制、500台起订', ['自动喂食器'], '500 台'],
  [
    '我们是从事智能用品的高新技术企业，产品包括自动喂食器、宠物饮水机。起订量：300 件',
    ['自动喂食器', '宠物饮水机'],
    '300 件',
  ],
  ['专业生产滴灌带，月产能 300 万米。起订量：一个20尺柜（约60万米）', ['滴灌带'], '一个 20 尺柜'],
  [
    'We make pet feeders and water fountains, located in Shenzhen, exports to Germany.',
    ['pet feeders', 'water fountains'],
    '',
  ],
])('tells the goods of a brochure from its other statements: "%s"', (text, goods, moq) => {
  const trade = readTrade([{ path: '/wiki/a.md', text }]);
  expect(trade?.goods.map(({ name }) => name)).toEqual(goods);
  expect(trade?.facts.moq).toBe(moq);
});

const signature = ({ message }: StoredMessage) =>
  /Best regards,\n(?:> .+\n?)+/.exec(message)?.[0].split(/\n> |\n/);
test('mails are signed by a person and his company, for which the assistant asks once', async () => {
  const service = createService({ clock: frozenClock() });
  const ask = requestAs(service, 'newcomer');
  const { id } = (await (await ask('POST', '/chats', { name: '新对话' })).json()).data;
  const send = async (nickname: string, message: string): Promise<StoredMessage> => {
    accountOf(service.world, ACCOUNTS.newcomer.user_id).nickname = nickname;
    await (await ask('POST', `/chats/${id}/messages?check=false`, { message })).text();
    return (await (await ask('GET', `/chats/${id}/messages`)).json()).data.at(-1);
  };
  const request = '我们做羊毛地毯的，给 Nordwind Handels GmbH 写一封开发信';
  const { interrupts } = await send('Xining Rug Co., Ltd', request);
  expect(interrupts?.[0]?.questions).toHaveLength(2);
  // Without an answer, nobody signs.
  expect(signature(await fillIn(ask, id))).toEqual(['Best regards,', 'Sales Team', '']);
  expect(signature(await send('Drolma Wang', request))).toEqual(['Best regards,', 'Drolma Wang', '']);
  const { id: other } = (await (await ask('POST', '/chats', { name: '新对话' })).json()).data;
  await (await ask('POST', `/chats/${other}/messages?check=false`, { message: request })).text();
  const signed = ['Best regards,', 'Drolma Wang', 'Xining Rug Co., Ltd', ''];
  expect(signature(await fillIn(ask, other, 'xining rug Co., Ltd'))).toEqual(signed);
  expect(signature(await send('Drolma Wang', request))).toEqual(signed);
});

test('a first mail uses what the user has said about his company in the chat', async () => {
  const service = createService({ clock: frozenClock() });
  service.clock.advance(MINUTE);
  const ask = requestAs(service, 'newcomer');
  const { id } = (await (await ask('POST', '/chats', { name: '新对话' })).json()).data;
  const texts = [
    '你好，我们是广东惠州的乐器厂，做尤克里里，公司英文名是 Huizhou Strings Co., Ltd.',
    '我们月产能3万把，尤克里里MOQ 200把，交期35天，有FSC认证，BSCI正在办理',
    '署名改成 Lily Chen',
    '交期最近紧张，改40天',
    '给 Nordwind Handels GmbH 写一封开发信',
  ];
  for (const message of texts) {
    service.clock.advance(MINUTE);
    await (await ask('POST', `/chats/${id}/messages?check=false`, { message })).text();
  }
  const { data } = await (await ask('GET', `/chats/${id}/messages`)).json();
  expect(data.at(-1).message).toMatch(
    /We supply ukuleles from Huizhou, China,.*\n[> \n]*We can make 30,000 pieces per month\. Our lead time is 40 days\. We hold FSC certification\.[^]*\n> Lily Chen\n/,
  );
});

test.each([
  [
    '我叫吴小燕，苏州吴江做羽绒服面料，防泼水，一千米起订，有iso9001，客户主要在美国，找俄罗斯服装厂',
    '俄罗斯服装厂',
    [
      'down jacket fabrics from Suzhou, China,',
      'splash-proof',
      'We hold ISO 9001 certification.',
      'Xiaoyan Wu',
    ],
  ],
  [
    '你好 我们是宁波海蓝泳池设备有限公司 提供安装指导 做泳池清洁机器人的 CE认证 想开发西班牙批发商',
    '西班牙泳池清洁机器人批发商',
    ['robotic pool cleaners from Ningbo, China,', '\n> Ningbo Hailan Swimming Pool Equipment Co., Ltd.'],
  ],
  // His own size and audits demand nothing of buyers.
  [
    '我们是佛山的小厂，做花洒的，有BSCI，给沃尔玛供货六年了，想卖到波兰',
    '波兰花洒进口商，最多消耗 40 小鱼干。要开始吗？现在的余额只够这些。要改',
    ['We have supplied Walmart for 6 years.', 'BSCI audited'],
  ],
  [
    '天津的自封袋厂，厚度5丝，有FSSC 22000和CE，彩盒可以设计，找荷兰批发商',
    '荷兰自封袋批发商',
    ['supply zip-lock bags from Tianjin', ' 50 microns', 'FSSC 22000 and CE certification'],
  ],
])('understands the introduction and the search in "%s"', async (text, search, expected) => {
  const service = createService({ clock: frozenClock() });
  service.clock.advance(MINUTE);
  const ask = requestAs(service, 'newcomer');
  const { id } = (await (await ask('POST', '/chats', { name: '新对话' })).json()).data;
  const say = async (message: string) => {
    await (await ask('POST', `/chats/${id}/messages?check=false`, { message })).text();
    return (await (await ask('GET', `/chats/${id}/messages`)).json()).data.at(-1);
  };
  expect((await say(text)).interrupts[0].message).toContain(search);
  const mail = await say('给 Nordwind Handels GmbH 写一封开发信');
  const { message } = mail.message ? mail : await fillIn(ask, id);
  for (const words of expected) expect(message).toContain(words);
});

test.each([
  [
    '我们做宠物尿垫，起订量200箱，大货一个半月\n不对，是 300 箱\n没有UL，只有CE\n要是以后能拿到BSCI就好了\nM码的0.08美金一片，L码1毛2\n价格说错了，M码是0.09美金',
    ['300 箱', '45 天', '已有 CE\n', '没有UL', 'M码是0.09美金；L码1毛2'],
    /200|BSCI|0\.08/,
  ],
  [
    '厂子在河北安平，做石笼网的，叫金盾丝网，老外都叫我Jack，10吨起，交期淡季15天旺季25天，镀锌层厚不生锈',
    ['石笼网', '金盾丝网，英文 Jindun Wire Mesh', 'Jack', '10 吨', '15-25 天', '安平', '镀锌层厚不生锈'],
  ],
  [
    '我们是贝安儿童用品 做婴儿围栏 我叫小陈 陈晓燕 BSCI跟GRS都有 Oeko-tex在办 主要走中东 不用工具就能装',
    ['婴儿围栏', 'Xiaoyan Chen', '已有 BSCI、GRS；还没有拿到 OEKO-TEX', '主要走中东；不用工具就能装'],
  ],
])('knows later all that the user has said in "%s"', async (text, expected, outdated = /^$/) => {
  const service = createService({ clock: frozenClock() });
  const ask = requestAs(service, 'newcomer');
  const { id } = (await (await ask('POST', '/chats', { name: '新对话' })).json()).data;
  for (const message of [...text.split('\n'), '你都记住了啥']) {
    service.clock.advance(MINUTE);
    await (await ask('POST', `/chats/${id}/messages?check=false`, { message })).text();
  }
  const { message } = (await (await ask('GET', `/chats/${id}/messages`)).json()).data.at(-1);
  for (const words of expected) expect(message).toContain(words);
  expect(message).not.toMatch(outdated);
});

test('an unknown web site does not turn the company into the seeded lamp factory', async () => {
  const service = createService({ clock: frozenClock() });
  const ask = requestAs(service, 'newcomer');
  await ask('POST', '/kb/build', { url: 'acme.example' });
  service.clock.advance(2 * MINUTE);
  const profile = await ask('GET', '/kb/read?path=/deliverables/company-profile.md');
  expect((await profile.json()).data.markdown).toMatch(/主营产品还没有写明/);
  expect((await (await ask('GET', '/kb/audience-presets')).json()).data.presets).toEqual([]);
});

test('an upload of another trade replaces the example pages, but not those that the user has edited', async () => {
  const service = createService({ clock: frozenClock() });
  const ask = requestAs(service, 'complete');
  const read = async (path: string) => (await ask('GET', `/kb/read?path=${path}`)).json();
  const path = '/wiki/交付与服务/售后.md';
  const { versions } = (await (await ask('GET', `/kb/file-versions?path=${path}`)).json()).data;
  await ask('POST', '/kb/file-versions/restore', { path, versionId: versions[1].id });
  const { markdown } = (await read(path)).data;
  const form = new FormData();
  form.append('files', new File(['主营竹制餐具。'], '介绍.txt', { type: 'text/plain' }));
  form.append('paths', JSON.stringify(['介绍.txt']));
  await ask('POST', '/kb/enrich', (await (await ask('POST', '/kb/uploads', form)).json()).data);
  service.clock.advance(2 * MINUTE);
  expect((await read(path)).data.markdown).toBe(markdown);
  expect((await ask('GET', '/kb/read?path=/wiki/产品/LED 筒灯.md')).status).toBe(404);
});

test('after a first upload all texts use that trade, and its sources can be opened', async () => {
  const service = createService({ clock: frozenClock() });
  const ask = acceptingOffers(requestAs(service, 'newcomer'));
  const call = async (method: string, path: string, body?: unknown) =>
    (await (await ask(method, path, body)).json()).data;
  const form = new FormData();
  form.append(
    'files',
    new File(['青禾竹艺有限公司，员工 160 人，主营竹制餐具。'], '介绍 (1).txt', { type: 'text/plain' }),
  );
  form.append('paths', JSON.stringify(['介绍 (1).txt']));
  await call('POST', '/kb/enrich', await call('POST', '/kb/uploads', form));
  service.clock.advance(2 * MINUTE);

  const profile: string = (await call('GET', '/kb/read?path=/deliverables/company-profile.md')).markdown;
  expect(profile).toMatch(/竹制餐具[\s\S]*员工 160 人/);
  const source = /\]\((.+?)\)/.exec(profile)?.[1] ?? '';
  expect((await call('GET', `/kb/read?path=${source}`)).markdown).toContain('青禾竹艺');

  const proposals = (await call('GET', '/kb/audience-presets')).presets as { product: string }[];
  expect(new Set(proposals.map(({ product }) => product))).toEqual(new Set(['竹制餐具']));
  const { id } = await call('POST', '/chats', { name: '新对话' });
  const send = async (message: string) => {
    await (await ask('POST', `/chats/${id}/messages?check=false`, { message })).text();
    return (await call('GET', `/chats/${id}/messages`)).at(-1);
  };
  expect(await send('帮我找 3 家德国客户')).toMatchObject({ total_points: '60' });
  const [company] = await call('GET', '/prospect/companies?page_size=1');
  const details = await call('GET', `/prospect/companies/${company.id}`);
  expect(details).toMatchObject({
    industry: '竹制餐具进口与批发',
    description: expect.stringContaining('竹制餐具'),
  });
  expect(details.trade_record[0]).toMatchObject({ productTag: ['竹制餐具'] });
  await send('给第一家写一封开发信');
  expect((await fillIn(ask, id)).message).toContain('bamboo tableware');
});

test('letters can have gaps with Chinese names', () => {
  expect(factTyped('德国', '国家')).toBeUndefined();
});
