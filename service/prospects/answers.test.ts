import { expect, test } from 'vitest';
import { ACCOUNTS } from '../account/seed';
import { acceptingOffers, requestAs } from '../ask';
import type { StoredMessage } from '../chat/records';
import { createService } from '../core/service';
import { balanceOf } from '../credit/ledger';
import { newGoods } from '../trade/goods';
import { inventCompany } from './invent';
import { findMarkets } from './markets';

interface Company {
  country_code: string;
  id: number;
  display_name: string;
  key_contact: object[];
  company_empty: boolean;
  is_latest_acquisition_round?: boolean;
  chats?: { additional_info: { blocks?: object[] } | null }[];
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

test('a search analyses its companies; requesting more marks them as an earlier round', async () => {
  const { json, send, company } = await chat();
  const listed = async (id: number) =>
    (await json('GET', `/prospect/companies?page_size=200&chat_card_id=${id}`)).data as Company[];
  const cardOf = ({ actions }: Awaited<ReturnType<typeof send>>) =>
    actions.find(({ type }) => type === 'chat_card').card.id as number;
  const card = cardOf(await send({ message: '帮我找波兰的灯具进口商' }));
  const first = await listed(card);
  const { chats } = await company(first[0]!.id);
  expect(chats?.map(({ additional_info }) => additional_info?.blocks?.length)).toEqual([2]);
  expect(cardOf(await send({ message: '帮我获取更多客户' }))).toBe(card);
  const both = await listed(card);
  expect(both.length).toBeGreaterThan(first.length);
  const earlier = both.filter((one) => !one.is_latest_acquisition_round).map(({ id }) => id);
  expect(new Set(earlier)).toEqual(new Set(first.map(({ id }) => id)));
  expect(cardOf(await send({ message: '按当前配置再找一批客户' }))).toBe(card);
  const others = await listed(cardOf(await send({ message: '再找 5 家五金批发商' })));
  expect(others.map(({ country_code }) => country_code)).toEqual(Array(5).fill('PL'));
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
  const { actions } = await send({ message: '帮我找 12 家德国的灯具进口商' });
  const card = actions.find(({ type }) => type === 'chat_card').card.id as number;
  const listed = async () =>
    (await json('GET', `/prospect/companies?page_size=200&chat_card_id=${card}`)).data as Company[];
  const known = (await listed()).filter(({ key_contact }) => key_contact.length);
  // An earlier search found nobody at some of the others.
  const missing = (await listed()).filter((one) => !one.key_contact.length && !one.company_empty).length;
  expect(Math.min(known.length, missing)).toBeGreaterThan(0);
  const start = points();
  const { answer } = await send({ message: `给 ${known[0]!.display_name} 找联系人` });
  expect(answer.message).toContain(known[0]!.display_name);
  expect(answer.message).not.toContain(known[1]!.display_name);

  const asked = await send({ message: '请帮我挖掘这些公司的关键联系人' });
  const [question] = asked.answer.interrupts ?? [];
  expect(question?.options?.[0]).toMatchObject({ credit: missing * 15 });
  const resume_value = { type: 'selection', value: 0, approval_id: question?.approval_id };
  await send({ message: '0', message_id: asked.answer.id, resume_value });
  const found = (await listed()).filter(({ key_contact }) => key_contact.length).length - known.length;
  expect(start - points()).toBe(found * 15);
});

test('nobody works at two of the companies that are found', () => {
  const [market] = findMarkets('智利');
  const people = Array.from({ length: 40 }, (_, number) =>
    inventCompany({
      id: 10_001 + number,
      user_id: '',
      market: market!,
      goods: newGoods('风筝'),
      number: number % 7,
      time: new Date(0).toISOString(),
    }),
  ).flatMap(({ key_contact }) => key_contact.map(({ name }) => name));
  expect(new Set(people).size).toBe(people.length);
});
