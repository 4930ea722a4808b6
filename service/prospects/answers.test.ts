import { expect, test } from 'vitest';
import { ACCOUNTS } from '../account/seed';
import { acceptingOffers, requestAs } from '../ask';
import type { StoredMessage } from '../chat/records';
import { createService } from '../core/service';
import { balanceOf } from '../credit/ledger';
import { goodsByName } from '../trade/goods';
import { inventCompany } from './invent';
import { findMarkets } from './markets';

interface Company {
  country_code: string;
  id: number;
  display_name: string;
  key_contact: object[];
  company_empty: boolean;
  is_latest_acquisition_round?: boolean;
}

/** Creates a chat; `send` resolves when the message has been answered. */
async function chat() {
  const service = createService();
  const ask = acceptingOffers(requestAs(service, 'complete'));
  const json = async (method: string, path: string, body?: unknown) => (await ask(method, path, body)).json();
  const { id } = (await json('POST', '/chats', { name: '新对话' })).data as { id: number };
  const send = async (body: object) => {
    await (await ask('POST', `/chats/${id}/messages?check=false`, body)).text();
    const answer = ((await json('GET', `/chats/${id}/messages`)).data as StoredMessage[]).at(
      -1,
    ) as StoredMessage;
    return { answer, actions: (answer.actions ?? []).map((action) => JSON.parse(action)) };
  };
  const company = async (which: number) =>
    (await json('GET', `/prospect/companies/${which}`)).data as Company;
  return { json, send, company, points: () => balanceOf(service.world, ACCOUNTS.complete.user_id) };
}

test('requesting more customers extends the list and marks the existing ones as an earlier round', async () => {
  const { json, send } = await chat();
  const listed = async (id: number) =>
    (await json('GET', `/prospect/companies?page_size=200&chat_card_id=${id}`)).data as Company[];
  const cardOf = ({ actions }: Awaited<ReturnType<typeof send>>) =>
    actions.find(({ type }) => type === 'chat_card').card.id as number;
  const card = cardOf(await send({ message: '帮我找波兰的灯具进口商' }));
  const first = await listed(card);
  expect(cardOf(await send({ message: '帮我获取更多客户' }))).toBe(card);
  const both = await listed(card);
  expect(both.length).toBeGreaterThan(first.length);
  const earlier = both.filter((company) => !company.is_latest_acquisition_round).map(({ id }) => id);
  expect(new Set(earlier)).toEqual(new Set(first.map(({ id }) => id)));
  expect(cardOf(await send({ message: '按当前配置再找一批客户' }))).toBe(card);
  const others = await listed(cardOf(await send({ message: '再找 5 家五金批发商' })));
  expect(others.map(({ country_code }) => country_code)).toEqual(Array(5).fill('PL'));
});

test('companies of another trade are described by it, and buy the goods of the user', async () => {
  const { send, json } = await chat();
  const { actions } = await send({ message: '我们做玻璃瓶，找墨西哥做龙舌兰的酒厂' });
  const { card } = actions.find(({ type }) => type === 'chat_card');
  expect(card.title).toBe('墨西哥做龙舌兰的酒厂');
  const { data } = await json('GET', `/prospect/companies?page_size=1&chat_card_id=${card.id}`);
  expect(data[0].industry).toBe('做龙舌兰的酒厂（采购玻璃瓶）');
  expect((await send({ message: '给第一家写封开发信' })).answer.message).toContain('buys glass bottles');
});

test('finds buyers of the requested size, and recommends one that can be contacted', async () => {
  const { send, json } = await chat();
  for (const [words, sizes] of [
    ['51-200 人的', ['51-200']],
    ['200 人以上的', ['201-500', '501-1000']],
    ['小型', ['1-10', '11-50']],
  ] as const) {
    const { answer, actions } = await send({ message: `帮我找 6 家波兰${words}灯具进口商` });
    const { id } = actions.find(({ type }) => type === 'chat_card').card;
    const { data } = await json('GET', `/prospect/companies?page_size=200&chat_card_id=${id}`);
    const found = data as (Company & { employees: string })[];
    expect(found).toHaveLength(6);
    expect(found.filter(({ employees }) => !(sizes as readonly string[]).includes(employees))).toEqual([]);
    const recommended = /先联系 \*\*(.+?)\*\*/.exec(answer.message)?.[1];
    expect(
      found.find(({ display_name }) => display_name === recommended)?.key_contact.length,
    ).toBeGreaterThan(0);
  }
});

test.each([
  ['finds contacts and charges the announced price', 9002, true],
  ['finds no contacts and charges nothing', 9003, false],
])('searching for the contacts of a company %s', async (_what, id, isFound) => {
  const { send, company, points } = await chat();
  const { display_name } = await company(id);
  const start = points();
  const quotes = [{ type: 'company_basic', id, display_name }];
  const asked = await send({ message: '请帮我挖掘该公司的关键联系人', quotes });
  const [question] = asked.answer.interrupts ?? [];
  expect(question?.options?.[0]).toMatchObject({ credit: 50 });
  const resume_value = { type: 'selection', value: 0, approval_id: question?.approval_id };
  const { actions } = await send({ message: '0', message_id: asked.answer.id, resume_value });
  expect(actions).toContainEqual(expect.objectContaining({ type: 'company_basic' }));
  const { key_contact, company_empty } = await company(id);
  expect([key_contact.length > 0, company_empty, start - points()]).toEqual([
    isFound,
    !isFound,
    isFound ? 50 : 0,
  ]);
});

test('searches only for contacts that are missing at the companies that the user means', async () => {
  const { send, json, points } = await chat();
  const { actions } = await send({ message: '帮我找 6 家德国的灯具进口商' });
  const card = actions.find(({ type }) => type === 'chat_card').card.id as number;
  const listed = async () =>
    (await json('GET', `/prospect/companies?page_size=200&chat_card_id=${card}`)).data as Company[];
  const known = (await listed()).filter(({ key_contact }) => key_contact.length);
  const missing = 6 - known.length;
  expect(Math.min(known.length, missing)).toBeGreaterThan(0);
  const start = points();
  const { answer } = await send({ message: `给 ${known[0]!.display_name} 找联系人` });
  expect(answer.message).toContain(known[0]!.display_name);
  expect(answer.message).not.toContain(known[1]!.display_name);
  const { message: more } = (await send({ message: '有没有电话' })).answer;
  expect([known[0]!, known[1]!].map(({ display_name }) => more.includes(display_name))).toEqual([
    true,
    false,
  ]);

  const asked = await send({ message: '请帮我挖掘这些公司的关键联系人' });
  const [question] = asked.answer.interrupts ?? [];
  expect(question?.options?.[0]).toMatchObject({ credit: missing * 15 });
  const resume_value = { type: 'selection', value: 0, approval_id: question?.approval_id };
  await send({ message: '0', message_id: asked.answer.id, resume_value });
  const found = (await listed()).filter(({ key_contact }) => key_contact.length).length - known.length;
  expect(start - points()).toBe(found * 15);

  await json('POST', '/prospect/companies/batch/trash', { company_basic_ids: [known[0]!.id] });
  const { message } = (await send({ message: '刚才找到的公司有哪些' })).answer;
  expect(message).toContain(known[1]!.display_name);
  expect(message).not.toContain(known[0]!.display_name);
});

test('nobody works at two of the companies that are found', () => {
  const [market] = findMarkets('智利');
  const people = Array.from({ length: 40 }, (_, number) =>
    inventCompany({
      id: 10_001 + number,
      user_id: '',
      market: market!,
      product: goodsByName('风筝'),
      number: number % 7,
      time: new Date(0).toISOString(),
    }),
  ).flatMap(({ key_contact }) => key_contact.map(({ name }) => name));
  expect(new Set(people).size).toBe(people.length);
});
