import { expect, test } from 'vitest';
import { ACCOUNTS } from '../../account/seed';
import { agents } from '../../agents/seed';
import { acceptingOffers, fillIn, requestAs } from '../../ask';
import { frozenClock, MINUTE } from '../../core/clock';
import { createService } from '../../core/service';
import { writeSteps } from '../../outreach/pool/write-plan';
import { namesFor, translateMail } from '../../outreach/texts/translate';
import type { ProspectCompany } from '../../prospects/records';
import { tradeOf } from '../../trade/trade';

const { user_id } = ACCOUNTS.unlimited;
const sources = import.meta.glob<string>(
  ['./*mail*.ts', './reply.ts', '../../outreach/texts/*.ts', '!**/*.test.ts'],
  {
    eager: true,
    query: '?raw',
    import: 'default',
  },
);
/** What the assistant tells users to say about mails: "别提认证" in "例如“别提认证”". */
const SUGGESTED = new Set(
  Object.values(sources).flatMap((text) =>
    Array.from(text.matchAll(/(?:说|例如|行：)“((?:[^“”…]|“[^“”]*”)+)”/g), ([, words]) => words!),
  ),
);
const firstName = ({ key_contact }: ProspectCompany) => key_contact[0]!.name.split(' ')[0];

/** A chat in which a factory has introduced itself and had buyers found. */
async function chatWithBuyers() {
  const service = createService({ clock: frozenClock() });
  const ask = acceptingOffers(requestAs(service, 'unlimited'));
  const json = async (method: string, path: string, body?: unknown) =>
    (await (await ask(method, path, body)).json()).data;
  const { id } = await json('POST', '/chats', { name: '新对话' });
  const say = async (message: string): Promise<string> => {
    service.clock.advance(MINUTE);
    await (await ask('POST', `/chats/${id}/messages?check=false`, { message })).text();
    return (await json('GET', `/chats/${id}/messages`)).at(-1).message;
  };
  /** Writes the English for which the assistant has asked. */
  const translate = async (...sentences: string[]) => (await fillIn(ask, id, ...sentences)).message;
  const found = await say(
    '我叫陈雨桐，在金华蜂源养蜂用品有限公司做外贸，我们生产摇蜜机、蜂箱、防蜂服，有CE认证，想开发波兰和德国的客户',
  );
  const companies: ProspectCompany[] = await json('GET', '/prospect/companies?page_size=50');
  const [one, other] = companies.filter(({ key_contact }) => key_contact.length);
  return { world: service.world, say, translate, found, one: one!, other: other! };
}

test('a first mail goes to the company whose name begins as said, and changes as the user says', async () => {
  const { say, found, one, other } = await chatWithBuyers();
  expect(found).toMatch(/找到 \*\*5 家\*\*.*波兰、德国/);
  for (const company of [one, other]) {
    const called = company.display_name.split(' ').slice(0, 2).join(' ');
    const mail = await say(`给 ${called} 写一封开发信`);
    expect(mail).toContain(`> Hi ${firstName(company)},`);
    expect(mail).toContain(`${company.display_name} buys honey extractors`);
    expect(mail).toContain('We hold CE certification.');
    expect(mail).not.toContain('we can do that');
  }
  await say('署名改成 Yutong Chen');
  const changed = await say('收件人不对，联系人是 Ewa Sikora');
  expect(changed).toContain('> Hi Ewa,');
  expect(changed).not.toContain('My name is');
  for (const request of ['再加一句：可以贴牌，起订量 50 台', '写短一点，语气更正式'])
    expect(await say(request)).toMatch(/can produce under your own brand\.[^]*minimum order is 50 units\./);
});

test("the company's English name is signed below the person's, also in planned mails", async () => {
  const { world, say, one } = await chatWithBuyers();
  await say(`给 ${one.display_name} 写一封开发信`);
  await say('署名改成 Yutong Chen');
  expect(await say('署名下面加上 Bright Harbor Co., Ltd.')).toMatch(
    /> Yutong Chen\n> Bright Harbor Co., Ltd\.$/,
  );
  expect(await say('我们公司的英文名是 Jinhua Fengyuan Beekeeping Co., Ltd.')).toMatch(
    /记住了.*\n.*Jinhua Fengyuan Beekeeping Co., Ltd\./s,
  );
  expect(await say('把公司名加到署名下面')).toContain('> Jinhua Fengyuan Beekeeping Co., Ltd.');
  expect(await say(`给 ${one.display_name} 写一封开发信`)).toContain(
    '> Yutong Chen\n> Jinhua Fengyuan Beekeeping Co., Ltd.',
  );
  const agent = {
    ...world.get(agents)[0]!,
    prompt_slots: { sender: { sender_name: 'Sales Team' }, email: { signature: '<p>Sales Team</p>' } },
  };
  const [step] = writeSteps({ id: 1 }, agent, one, world.clock.now(), tradeOf(world, user_id));
  expect(step?.full_text).toContain('Yutong Chen<br>Jinhua Fengyuan Beekeeping Co., Ltd.');
});

test('a reply answers what the buyer asked, and takes the terms that follow', async () => {
  const { world, say, translate, one, other } = await chatWithBuyers();
  await say(`给 ${one.display_name} 写一封开发信`);
  // The assistant asks for the answers in one form.
  expect(await say(`回复 ${other.key_contact[0]!.name}：他问 500 件的价格、交期，还想先看两个样品`)).toBe('');
  const asked = await translate('', '', '可以');
  expect(asked).toContain(`> Hi ${firstName(other)},`);
  expect(asked).toMatch(/We can send you samples\. I will get back /);

  const offer = await say('USD 85 FOB Ningbo per 摇蜜机, 30 days, 样品免费，样品运费到付');
  expect(offer).toContain(`> Hi ${firstName(other)},`);
  expect(offer).toContain(
    'We can send you samples. Our price for honey extractors is USD 85 each, FOB Ningbo. Our lead time is 30 days. Samples are free of charge. You only pay the freight for samples.\n',
  );
  expect(await say('起订量 50 台，85美金一台')).toMatch(/minimum order is 50 units/);
  const lines = offer.match(/(?<=^> ).+/gm)!.join('\n');
  expect(translateMail(lines, namesFor(world, user_id))).not.toContain('未翻译');
});

test('selling points without English are asked for once, in their own words, and stand in all first mails', async () => {
  const { world, say, translate, one } = await chatWithBuyers();
  await say('我们的摇蜜机女人一个人就搬得动，起订50台');
  const written = `给 ${one.display_name} 写一封开发信 把十分钟摇完一箱写上啊`;
  expect(await say(written)).toContain('没有写进去：“十分钟摇完一箱”');
  expect(await translate('one box in ten minutes', 'light enough for one woman')).toContain(
    'About our products: one box in ten minutes; light enough for one woman.',
  );
  const [step] = writeSteps(
    { id: 1 },
    world.get(agents)[0]!,
    one,
    world.clock.now(),
    tradeOf(world, user_id),
  );
  expect(step?.full_text).toMatch(/light enough for one woman/);
});

test('the user writes once in English what has no translation, and no mail lacks it', async () => {
  const { say, translate, one, other } = await chatWithBuyers();
  expect(await say(`给 ${one.display_name} 写一封开发信，说盖子拧开会咔嗒响，交期30天`)).toMatch(
    /30 days[^]*没有写进去/,
  );
  expect(await translate('the lid clicks when it opens')).toMatch(
    /The lid clicks when it opens\..*lead time is 30 days\./,
  );
  // The first version counts no more.
  expect((await say('写短一点')).match(/Subject:/g)).toHaveLength(1);
  const name = other.key_contact[0]!.name;
  expect(await say(`${name} 问交期和盖子，告诉他45天，盖子拧开会咔嗒响`)).toMatch(
    /lead time is 45 days\. The lid clicks when it opens\./,
  );
  await say('再加一句：三月去华沙看他');
  expect(await translate('')).toContain('没有做');
});

test('the assistant carries out what it suggests itself', async () => {
  const { say, one } = await chatWithBuyers();
  expect(SUGGESTED.size).toBeGreaterThan(9);
  for (const words of SUGGESTED) {
    await say(`给 ${one.display_name} 写一封开发信`);
    const answer = await say(words.replace('某某公司', ` ${one.display_name} `));
    expect(answer, words).toMatch(/^(?:改好了|可以直接使用|可以这样回复|\*\*Subject:\*\* 关于)/);
    expect(answer, words).not.toMatch(/没有[做改写]/);
  }
});

test("the names for a signature are the user's in any message, also while something else is asked", async () => {
  const names = '署名用 Grace Ma，公司英文名是 Jinhua Maple Tools Co., Ltd.';
  const signed = '> Grace Ma\n> Jinhua Maple Tools Co., Ltd.';
  const { say, one } = await chatWithBuyers();
  const [called] = one.display_name.split(' ');
  expect(await say(`${names} 给 ${called} 的 ${firstName(one)} 写第一封开发信：样品免费`)).toMatch(
    new RegExp(`> Hi ${firstName(one)},[^]*${one.display_name} buys[^]*${signed}`),
  );
  expect(await say('信是写给他们经理的，Grace Ma是我自己')).not.toContain('Hi Grace');
  const service = createService({ clock: frozenClock() });
  const ask = requestAs(service, 'newcomer');
  const { id } = (await (await ask('POST', '/chats', { name: '新对话' })).json()).data;
  const send = async (body: object) => {
    service.clock.advance(MINUTE);
    await (await ask('POST', `/chats/${id}/messages?check=false`, body)).text();
    return (await (await ask('GET', `/chats/${id}/messages`)).json()).data.at(-1);
  };
  const offer = await send({ message: '我们做锁具，找德国的进口商' });
  const resume_value = { type: 'text_input', value: names, approval_id: null };
  expect((await send({ message_id: offer.id, resume_value })).message).toContain('Grace Ma');
  expect((await send({ message: '给 Nordwind Handels GmbH 写一封开发信' })).message).toContain(signed);
});

test('only what is for the buyer stands in a mail, and nothing that the user has not said', async () => {
  const { world, say, one } = await chatWithBuyers();
  const mail = await say(
    `给 ${one.display_name} 写封开发信，发给他们采购的，他还没买过，写好给我看看：配件在欧洲一周内能到，插头英规还是欧规，摇蜜机木头和不锈钢的都可以配`,
  );
  expect(mail).toContain('没有写进去：“配件在欧洲一周内能到”、“插头英规还是欧规”');
  expect(mail).not.toMatch(/goods can reach|expand our business|We export/);
  await say('产品英文不对，应该是honey spinners');
  const planned = () =>
    writeSteps({ id: 1 }, world.get(agents)[0]!, one, world.clock.now(), tradeOf(world, user_id)).map(
      ({ subject, full_text }) => subject + full_text,
    );
  expect(planned().join()).toMatch(/honey spinners/);
  expect(planned().join()).not.toMatch(/honey extractors/);
  expect(planned()[0]).toContain('CE');
  await say('以后触达的邮件里别提CE');
  expect(planned()[0]).not.toContain('CE');
});

test('a reply keeps what it says when the user adds to it or corrects a sentence', async () => {
  const { say, translate, one } = await chatWithBuyers();
  await say(
    `${firstName(one)}回信了：\nHi Yutong,\nCould you quote your best price for 20 units, and what is the wall thickness? What if one breaks?\nKind regards,\nJan`,
  );
  const first = await translate('85美元一台 FOB宁波', '不低于2毫米', '保修一年');
  expect(first).toMatch(/USD 85 per unit, FOB Ningbo\..* at least 2 mm\..*one-year warranty/);
  expect(first).not.toContain('sorry');
  expect(await say('再加上：样品免费，运费他们付，起订20台')).toMatch(/USD 85.*at least 2 mm\..* 20 units/);
  expect(await say('起订那句不对，我的意思是起订30台')).toMatch(/USD 85.*minimum order is 30 units\.\n/);
});
