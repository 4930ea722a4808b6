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
    'Thank you for your email. Our price for honey extractors is USD 85 each, FOB Ningbo. Our lead time is 30 days. Samples are free of charge. You only pay the freight for samples.\n',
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
