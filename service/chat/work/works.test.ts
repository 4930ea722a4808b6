import { expect, test } from 'vitest';
import { AGENT_CHAT_HINT, AGENT_CHAT_SUGGESTED_REPLIES, buildAgentRunMessage } from '@/agents/model/greeting';
import { CHAT_WALKIT_DUE_DILIGENCE_PROMPT } from '@/chat/landing/tour/steps';
import * as companyPrompts from '@/conversation/company-prompts';
import { getStatusTaggedInterruptArrayIndices } from '@/conversation/interrupt-places';
import { getPreBuildPrompt, QUICK_PROMPTS } from '@/navigation/quick-prompts';
import { buildWorkbenchAcquirePrompt } from '@/outreach/workbench/model/acquire-prompt';
import { REVISE_PLANS } from '@/outreach/workbench/model/step-facts';
import { requestAs } from '../../ask';
import type { AccountName } from '../../account/seed';
import { createService } from '../../core/service';
import { spendablePoints } from '../../credit/ledger';
import { companies as allCompanies } from '../../prospects/seed';
import type { StoredMessage } from '../records';
import { findWork, isWork, workOf, WORKS } from './works';

/** A chat in which each message is answered before the next one. */
async function openChat(name: AccountName = 'complete', agent_id?: number) {
  const service = createService();
  const ask = requestAs(service, name);
  const { data } = await (await ask('POST', '/chats', { name: '新对话', agent_id })).json();
  const path = `/chats/${data.id}/messages`;
  const send = async (body: object): Promise<StoredMessage> => {
    await (await ask('POST', `${path}?check=false`, body)).text();
    return (await (await ask('GET', path)).json()).data.at(-1);
  };
  const say = (message: string) => send({ message });
  const press = ({ id: message_id, interrupts }: StoredMessage, label: string) => {
    const option = interrupts?.at(-1)?.options?.find((one) => one.label.startsWith(label));
    return send({ message_id, resume_value: { type: 'selection', value: option?.value } });
  };
  /** Fills the form that an answer shows, in the order of its fields. */
  const fillIn = ({ id: message_id, interrupts }: StoredMessage, ...texts: string[]) => {
    const answers = interrupts
      ?.at(-1)
      ?.questions?.map(({ id }, at) => ({ id, selected: [], custom: texts[at] }));
    return send({ message_id, resume_value: { type: 'ask_user_batch', value: JSON.stringify({ answers }) } });
  };
  const points = () => spendablePoints(service.world, `u-${name}`);
  return { say, press, fillIn, points, service };
}

test('each work is found by its own example', () => {
  for (const name of Object.keys(WORKS).filter(isWork)) {
    const { example } = workOf(name);
    if (example) expect(findWork(example), example).toBe(name);
  }
});

/** The texts that an empty chat offers. Without a text, the client sends the title. */
async function readOffers(): Promise<string[]> {
  const ask = requestAs(createService(), 'complete');
  const read = async (path: string): Promise<Record<string, string>[]> =>
    (await (await ask('GET', `/content/${path}`)).json()).data;
  const batches = [1, 2, 3].map(() => read('quick-prompt/items'));
  const tags = await read('explore/tags');
  const cases = tags.map(({ name = '' }) => read(`explore/items?tag=${encodeURIComponent(name.trim())}`));
  const items = (await Promise.all([...batches, ...cases])).flat();
  return items.flatMap(({ item_type, prompt_text, title = '', make_same_prompt }) =>
    item_type === 'PROMPT' ? prompt_text || title : make_same_prompt || [],
  );
}

test('whatever the client suggests asks for some work', async () => {
  const offers = await readOffers();
  expect(offers.length).toBeGreaterThan(10);
  const suggested = [
    ...offers,
    ...QUICK_PROMPTS.values(),
    ...Object.values(companyPrompts),
    ...AGENT_CHAT_SUGGESTED_REPLIES.map(({ prompt }) => prompt),
    /「(.+)」/.exec(AGENT_CHAT_HINT)?.[1] ?? '',
    buildAgentRunMessage(5),
    buildWorkbenchAcquirePrompt([]),
    buildWorkbenchAcquirePrompt(['经营灯具的批发商']),
    CHAT_WALKIT_DUE_DILIGENCE_PROMPT,
  ];
  expect(suggested.filter((text) => !findWork(text))).toEqual([]);
});

test.each([
  ['竞争对手', 'competitors'],
  ['交易风险', 'risk'],
  ['采购节奏预测', 'rhythm'],
  ['优化文案', 'polish'],
  ['起草回复', 'reply'],
  ['生成背调报告', 'check'],
])('the quick prompt "%s" asks for %s', (label, name) =>
  expect(findWork(getPreBuildPrompt(label))).toBe(name),
);

test.each([
  ['德国', 'buyers'],
  ['那法国呢？', 'buyers'],
  ['继续找下一批', 'buyers'],
  ['波兰有哪些节假日', undefined],
  ['Muster GmbH', 'analysis'],
  ['Lumex Sp. z o.o.', 'analysis'],
  ['Thank you', undefined],
])('"%s" alone asks for %s', (text, name) => expect(findWork(text)).toBe(name));

test.each([
  ['做背景调查', ['Muster GmbH']],
  ['先回答几个问题', ['', '灯具', '']],
])('both questions of "%s" are shown where they were asked', async (text, answers) => {
  const { say, fillIn } = await openChat();
  const { interrupts, status } = await fillIn(await say(text), ...answers);
  expect([...getStatusTaggedInterruptArrayIndices(interrupts, status)]).toEqual([0, 1]);
});

test('typed texts spend no points; only the button with the price does', async () => {
  const { say, press, points } = await openChat();
  const before = points();
  const offered = await say('帮我找 3 家德国的进口商');
  await say('好的，开始吧');
  await say('写一份波兰市场报告');
  await say('查一下 Muster GmbH 的海关数据');
  await say('今天天气怎么样');
  expect(points()).toBe(before);
  expect(offered.interrupts?.[0]).toMatchObject({
    message: '找 3 家德国灯具进口商。要开始吗？',
    options: [{ label: '开始找 3 家，最多 60 小鱼干' }, { label: '先不用' }],
  });
  // A text field's 确认 would look as if it started the work.
  expect(offered.interrupts?.[0]).not.toHaveProperty('allow_text_input');
  const again = await say('帮我找 3 家德国的进口商');
  expect((await press(again, '开始')).message).toContain('找到 **3 家**德国进口商');
  expect(points()).toBe(before - 60);
});

test('a new user is asked once what he sells; his mails contain only that, in English', async () => {
  const { say, fillIn } = await openChat('newcomer');
  const form = await say('给 Muster GmbH 写一封开发信');
  const entered = ['马蹄铁', 'horseshoes', '宁波铁匠有限公司', 'Lily Chen'];
  const { message } = await fillIn(form, ...entered);
  expect(message).toContain('> We supply horseshoes and would like to work with Muster GmbH.');
  expect(message.match(/^>.*$/gm)?.join('\n')).not.toMatch(/\p{sc=Han}/u);
  expect(message).toContain('> Best regards,\n> Lily Chen\n');
  expect((await say('短一点')).message).toContain('> We would like to supply Muster GmbH with horseshoes.');
  expect((await say('帮我找德国的客户')).interrupts?.[0]?.message).toContain('德国马蹄铁进口商');
});

const asked = ({ interrupts }: StoredMessage) => interrupts?.at(-1)?.questions?.map(({ id }) => id);

test('nothing is offered until a new user has named the goods and a signature', async () => {
  const { say, fillIn } = await openChat('newcomer');
  const form = await say('帮我找德国的客户');
  const empty = await fillIn(form);
  expect(asked(empty)).toEqual(['goods', 'english', 'company', 'sender']);
  const half = await fillIn(empty, '马蹄铁', '', 'Ningbo Smiths');
  expect(asked(half)).toEqual(['english', 'sender']);
  const offered = await fillIn(half, 'horseshoes', 'Lily Chen');
  expect(offered.interrupts?.at(-1)?.message).toContain('德国马蹄铁进口商');
});

test.each([
  ['你好，我们是做马蹄铁的，帮我找德国客户', ['马蹄铁的英文怎么写？（必填）']],
  ['我们是宁波的马蹄铁工厂，帮我找德国和墨西哥的买家', ['马蹄铁的英文怎么写？（必填）']],
  ['找 3 家德国马蹄铁进口商', ['马蹄铁的英文怎么写？（必填）']],
  ['找德国的大型进口商和批发商', undefined],
  ['找德国的户外灯具进口商', undefined],
  ['帮我找越南的家具工厂客户', undefined],
])('"%s" asks %j', async (text, questions) => {
  const { interrupts } = await (await openChat()).say(text);
  expect(interrupts?.[0]?.questions?.map(({ question }) => question)).toEqual(questions);
});

test('goods that a request names are in the search and the mails, with the known signature', async () => {
  const { say, fillIn } = await openChat();
  const form = await say('我们是做马蹄铁的，帮我找德国客户');
  const offered = await fillIn(form, 'horseshoes');
  expect(offered.interrupts?.at(-1)?.message).toContain('德国马蹄铁进口商');
  expect((await say('写一封开发信')).message).toMatch(/horseshoes[^]*Lin Zhiyuan/);
});

test('goods without an English name do not replace the earlier ones', async () => {
  const { say, fillIn } = await openChat();
  const again = await fillIn(await say('我们是做马蹄铁的，帮我找德国客户'));
  expect(asked(again)).toEqual(['english']);
  expect((await say('写一封开发信')).message).toContain('LED luminaires');
});

test('a text that asks for nothing it can do gets an honest answer with buttons, and one line from then on', async () => {
  const { say, press, points } = await openChat('complete', 8);
  const before = points();
  const offered = await press(await say('海运费最近为什么涨了？'), '帮我找 5 家德国');
  expect(offered.message).toContain('本地演示');
  expect(offered.interrupts?.at(-1)?.message).toMatch(/^找 5 家德国/);
  expect(points()).toBe(before);
  const second = await say('那空运呢？');
  expect(second.message).toMatch(/^本地演示.+$/);
  expect(second.interrupts).toBeUndefined();
});

test('work about a company asks for its name, and continues with it', async () => {
  const { say, fillIn } = await openChat();
  const { interrupts } = await fillIn(await say(getPreBuildPrompt('竞争对手')), 'Muster GmbH');
  expect(interrupts?.at(-1)?.message).toBe('分析竞争对手：Muster GmbH。要开始吗？');
});

test('an outreach assistant says where plans and settings are changed', async () => {
  const { say } = await openChat('complete', 21);
  expect((await say(`${REVISE_PLANS}推迟 3 天`)).message).toContain('「AI 调整」');
  expect((await say('我们的官网是 lanche.example')).message).toContain('「修改触达配置」');
});

test('finds only companies whose contacts have e-mail addresses if asked to, also against the settings of the agent', async () => {
  const { say, press, service } = await openChat('complete', 8);
  const [, , { prompt }] = AGENT_CHAT_SUGGESTED_REPLIES;
  const found = await press(await say(prompt), '开始');
  const ids = JSON.parse(found.actions?.find((one) => one.includes('batch_companies')) ?? '{}').companies;
  const companies = (ids as { id: number }[]).map(({ id }) => service.world.byId(allCompanies, id));
  expect(companies).toHaveLength(5);
  expect(companies.filter((one) => !one?.key_contact[0]?.email)).toEqual([]);
});

test("an agent's target market changes in its chat, and the next search uses it", async () => {
  const { say } = await openChat('complete', 7);
  expect((await say('帮我把目标市场改为: 法国')).message).toContain('法国');
  expect((await say('开工')).interrupts?.[0]?.message).toContain('家法国灯具');
});

test('a buyer is answered in the words that the user writes in English', async () => {
  const { say, fillIn } = await openChat();
  const { message } = await fillIn(await say('帮我回复客户的来信'), 'Our price is USD 4.80.');
  expect(message).toContain('> Our price is USD 4.80.');
});

test.each([
  ['帮我回复客户的来信', 'Marisol Vega，Casa Brillante S.L.'],
  ['帮我回复 La Encina 的邮件', 'Diego Ibáñez，La Encina Importaciones S.L.'],
  ['Elena 问交期，帮我回复', 'Elena Crespo，Rioverde Comercial S.L.'],
  ['Diego Ibáñez 回信问价格，怎么回', 'Diego Ibáñez，La Encina Importaciones S.L.'],
])('"%s" answers %s', async (text, buyer) => {
  const { say } = await openChat();
  expect((await say(text)).status).toContain(buyer);
});
