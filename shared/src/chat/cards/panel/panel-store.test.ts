import { beforeEach, expect, test, vi } from 'vitest';
import { getGlobalStorageManager } from '@/core/storage';
import { readStoredPanel, buildCacheFromSidebarState } from './panel-cache';
import { createPanelStore } from './panel-store';
import type { ChatCardSidebarTab } from './panel-tab';
import { companyTab, customsTab, prospectListTab, reportTab } from './tabs';

const list = prospectListTab(7, '德国灯具进口商');
const company = companyTab(31, 'Nordwind GmbH');
const customs = customsTab('900', 1, '海关数据');
const KEY = 'reports/u-1/check--31.md';

/** Each one is a start of the client: nothing but the device's memory is shared. */
const start = async (chatId: number) => {
  const panel = createPanelStore();
  await panel.enter(chatId);
  return panel;
};
const shown = ({ store }: ReturnType<typeof createPanelStore>) => {
  const { tabs, activeKey, isOpen, closedByUser } = store.getState();
  return { tabs: tabs.map(({ key }) => key), activeKey, isOpen, closedByUser };
};
beforeEach(() => {
  localStorage.clear();
  vi.restoreAllMocks();
});

test('a panel comes back after leaving the chat and after a restart, in either case as it was left', async () => {
  const panel = await start(1);
  const tabs = [list, company, customs, reportTab({ reportKey: KEY, name: '背调' })];
  for (const tab of tabs) panel.dispatch({ type: 'open', tab });
  panel.dispatch({ type: 'activate', key: company.key });
  const left = {
    tabs: tabs.map(({ key }) => key),
    activeKey: company.key,
    isOpen: true,
    closedByUser: false,
  };

  await panel.enter(2);
  expect(shown(panel)).toEqual({ tabs: [], activeKey: '', isOpen: false, closedByUser: false });
  await panel.enter(1);
  expect(shown(panel)).toEqual(left);
  const again = await start(1);
  expect(shown(again)).toEqual(left);
  expect(again.store.getState().tabs).toEqual(tabs);
});

test('a panel that finds no room in a narrow window is open again in a wide one', async () => {
  const panel = await start(1);
  panel.dispatch({ type: 'open', tab: list });
  const narrow = createPanelStore();
  await narrow.enter(1, { hasRoom: () => false });
  expect(shown(narrow).isOpen).toBe(false);
  expect(shown(await start(1)).isOpen).toBe(true);
});

test.each<[string, (panel: ReturnType<typeof createPanelStore>) => void, string[]]>([
  ['as a whole', ({ dispatch }) => dispatch({ type: 'close' }), [list.key]],
  ['with its last tab', ({ dispatch }) => dispatch({ type: 'close tab', key: list.key }), []],
])('closed %s, it stays closed', async (_, close, tabs) => {
  const panel = await start(1);
  panel.dispatch({ type: 'open', tab: list });
  close(panel);
  expect(shown(await start(1))).toMatchObject({ tabs, isOpen: false, closedByUser: true });
});

test('what was read for a chat that was left meanwhile changes nothing', async () => {
  const panel = await start(1);
  panel.dispatch({ type: 'open', tab: list });
  await panel.enter(2);
  const { visit } = panel.store.getState();
  const slow = panel.enter(1);
  await panel.enter(2);
  await slow;
  panel.dispatch({ type: 'open', visit, tab: company });
  expect(shown(panel)).toMatchObject({ tabs: [], isOpen: false });
});

test('what opens while the panel is being read stands in front of what was remembered', async () => {
  const panel = await start(1);
  panel.dispatch({ type: 'open', tab: list });
  const fresh = createPanelStore();
  const reading = fresh.enter(1);
  fresh.dispatch({ type: 'open', tab: company });
  await reading;
  expect(shown(fresh)).toMatchObject({ tabs: [list.key, company.key], activeKey: company.key });
});

test('there is one list of prospects, and a report keeps its tab when it has been stored', async () => {
  const { dispatch, store } = await start(1);
  const other = prospectListTab(8, '');
  for (const tab of [list, reportTab({ messageId: 900 }), other]) dispatch({ type: 'open', tab });
  const stored = reportTab({ messageId: '900', reportKey: KEY });
  dispatch({ type: 'open', tab: stored });
  expect(store.getState().tabs).toEqual([other, stored]);
});

test('records that go on arriving bring back no tab that the user has closed or left', async () => {
  const panel = await start(1);
  const arrive = (tab: ChatCardSidebarTab) => panel.dispatch({ type: 'open', tab, isAutomatic: true });
  arrive(customs);
  panel.dispatch({ type: 'open', tab: list });
  arrive(customs);
  expect(shown(panel).activeKey).toBe(list.key);
  panel.dispatch({ type: 'close' });
  arrive(customs);
  expect(shown(panel).isOpen).toBe(false);
  panel.dispatch({ type: 'open', tab: list });
  panel.dispatch({ type: 'close tab', key: customs.key });
  arrive(customs);
  expect(shown(panel).tabs).toEqual([list.key]);
  arrive(customsTab(901, 1, ''));
  expect(shown(panel).activeKey).toBe('tendata-901');
});

test('where there is no room, what answers bring waits in the closed panel', async () => {
  const panel = await start(41);
  panel.dispatch({ type: 'open', tab: list, isWaiting: true });
  expect(shown(panel)).toMatchObject({ tabs: [list.key], isOpen: false });
  panel.dispatch({ type: 'open', tab: customs });
  panel.dispatch({ type: 'open', tab: list, isWaiting: true });
  expect(shown(panel)).toMatchObject({ activeKey: list.key, isOpen: true });
});

test('what answers bring stands behind the tab, or the agent’s settings, in which the user writes', async () => {
  const panel = await start(42);
  for (const tab of [list, company]) panel.dispatch({ type: 'open', tab });
  panel.dispatch({ type: 'open', tab: customs, isBehind: true });
  expect(shown(panel)).toMatchObject({ activeKey: company.key, isOpen: true });
  expect(shown(panel).tabs).toContain(customs.key);
  panel.dispatch({ type: 'open agent', agentId: 3 });
  panel.dispatch({ type: 'open', tab: company, isBehind: true });
  expect(panel.store.getState().agentId).toBe(3);
});

test('a device that can store nothing costs the memory, not the panel', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  vi.spyOn(getGlobalStorageManager(), 'set').mockRejectedValue(new Error('full'));
  vi.spyOn(getGlobalStorageManager(), 'get').mockRejectedValue(new Error('denied'));
  const panel = await start(1);
  panel.dispatch({ type: 'open', tab: list });
  expect(shown(panel)).toMatchObject({ tabs: [list.key], isOpen: true });
});

test('a stored report key comes back whole, whatever it holds', () => {
  const tab = reportTab({ reportKey: KEY, name: '背调' });
  const panel = { tabs: [tab], activeKey: tab.key, isOpen: true, closedByUser: false };
  expect(readStoredPanel(buildCacheFromSidebarState(panel), 1)).toEqual(panel);
});

test.each<[string, unknown, object[]]>([
  [
    'a report of earlier versions',
    { key: 'report-key-reports--2024--a.md' },
    [{ reportKey: 'reports/2024/a.md' }],
  ],
  ['a company', { key: 'company-31', companyBasicId: 31 }, [{ kind: 'company', companyId: 31 }]],
  [
    'an analysis',
    { key: 'company-31-chat-5', companyBasicId: 31, linkedChatId: '5' },
    [{ kind: 'analysis', chatId: '5' }],
  ],
  [
    'a report of an answer',
    { key: 'message-report-9', messageId: '9' },
    [{ kind: 'report', messageId: '9' }],
  ],
  ['a file without a report', { key: 'chat-file-3', fileId: '3' }, []],
  ['something else', null, []],
])('reads %s', (_, tab, tabs) => {
  const stored = { tabs: [tab && { label: '标签', ...tab }] } as Parameters<typeof readStoredPanel>[0];
  expect(readStoredPanel(stored, 1)?.tabs).toMatchObject(tabs);
});
