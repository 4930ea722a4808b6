import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { createStore } from 'zustand';
import { navigationContext, type NavigationContextValue } from '@/navigation/navigation-context';
import { ClientStores } from '@/testing/client-stores';
import { ACCOUNTS } from '../../../../../service/account/seed';
import { companies } from '../../../../../service/prospects/seed';
import { testService } from '../../../../../service/testing';
import { companyText, prospectListText, reportText } from './card-texts';
import { ChatCardActionCard } from './prospect-list';

const service = testService({ as: 'complete' });
beforeAll(() => void vi.stubEnv('TZ', 'Asia/Shanghai'));
afterAll(() => void vi.unstubAllEnvs());
const at = { updated_at: '2024-03-05T01:02:03.123456' };

test.each([
  [
    'a finished list',
    () => prospectListText({ ...at, status: '已完成' }, 5),
    '潜客列表|已完成|done|完成于 3-5 09:02|已找到 5 个客户',
  ],
  [
    'a list being searched',
    () => prospectListText({ ...at, title: '买家', status: '挖掘中' }, 0),
    '买家|挖掘中|working',
  ],
  [
    'a list whose search was stopped',
    () => prospectListText({ ...at, title: '买家', status: '已停止' }, 2),
    '买家|已停止|ended|已找到 2 个客户',
  ],
  ['a report being written', () => reportText(at), '报告正在生成中...|生成中…|working'],
  ['a report whose answer was stopped', () => reportText(at, true), '报告未写完|已停止|ended'],
  ['a stored report', () => reportText({ ...at, key: 'a/b.md' }), 'b.md|已完成|done|完成于 3-5 09:02'],
  ['a nameless company', () => companyText({ title: ' ' }), 'AI 分析的AI分析|已完成|done'],
])('%s', (_, read, expected) => {
  const { title, status, state, details } = read();
  expect([title, status, state, ...details].filter(Boolean).join('|')).toBe(expected);
});

/** Renders a card in a chat with this record. */
const drawCard = (selectedConversation: object, onPress = vi.fn<() => void>()) => {
  const navigation = createStore(() => ({ selectedConversation }) as unknown as NavigationContextValue);
  render(
    <ClientStores>
      <navigationContext.Provider store={navigation}>
        <ChatCardActionCard card={{ id: 9, title: '德国买家' }} onPress={onPress} />
      </navigationContext.Provider>
    </ClientStores>,
  );
};

test("does not count companies of the chat's earlier lists", async () => {
  drawCard({ id: 1, chat_card_id: 9, prospect_company_count: 12 });
  expect(screen.getByText(/已找到 12 个客户/)).toBeTruthy();
  await waitFor(() => expect(screen.queryByText(/已找到/)).toBeNull());
});

const countAtOpening = async () => {
  fireEvent.click(screen.getByRole('button', { name: /选择潜客加入触达池/ }));
  const confirm = await screen.findByRole('button', { name: /^确认加入并启动（\d+）$/ });
  const count = Number(/\d+/.exec(confirm.textContent)?.[0]);
  fireEvent.click(screen.getByRole('button', { name: '取消' }));
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  return count;
};

test('preselects companies that were found after the dialog was last opened', async () => {
  const mine = service.world.get(companies).filter(({ user_id }) => user_id === ACCOUNTS.complete.user_id);
  const [late, ...others] = mine.slice(0, 4);
  for (const company of others) company.chat_card_ids.push(9);
  drawCard({ id: 1, agent_id: 21, agent_type: 'linkedin_outreach' });
  const before = await countAtOpening();
  late?.chat_card_ids.push(9);
  expect(await countAtOpening()).toBe(before + 1);
});

test('names the number of companies only once they are loaded', async () => {
  const release = service.hold('GET /prospect/companies');
  drawCard({ id: 1, agent_id: 21, agent_type: 'linkedin_outreach' });
  fireEvent.click(screen.getByRole('button', { name: /选择潜客加入触达池/ }));
  expect((await screen.findByText(/选择要加入触达池的公司/)).textContent).toMatch(/^选择/);
  release();
  expect(await screen.findByText(/找到 \d+ 家潜客/)).toBeTruthy();
});

test('lets the user pick companies in an outreach chat, and shows an error instead of a count when the list fails to load', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  service.faults.add({ path: '/prospect/companies', status: 500 });
  const open = vi.fn<() => void>();
  drawCard({ id: 1, agent_id: 4, agent_type: 'linkedin_outreach' }, open);
  fireEvent.click(screen.getByRole('button', { name: /选择潜客加入触达池/ }));
  expect((await screen.findByText(/「德国买家」/)).textContent).toBe(
    '「德国买家」里的潜客加载失败，请重试。',
  );
  expect(open).not.toHaveBeenCalled();
});
