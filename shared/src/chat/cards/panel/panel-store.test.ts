import { beforeEach, expect, test, vi } from 'vitest';
import { getGlobalStorageManager } from '@/core/storage';
import { panelFromSnapshot, snapshotFromPanel } from './panel-cache';
import { createPanelStore } from './panel-store';
import { companyTab, customsTab, prospectListTab, reportTab, type ChatCardSidebarTab } from './tabs';

const list = prospectListTab(7, '德国灯具进口商');
const company = companyTab(31, 'Nordwind GmbH');
const customs = customsTab('900', 5, '海关数据');
const KEY = 'reports/u-1/check--31.md';

/** Creates a new store, like a restart of the client; only the storage is shared. */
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
  vi.restoreAllMocks();
});

test('restores a panel when the user returns to the chat, and after a restart', async () => {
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

test('reopens a panel in a wide window after it was hidden in a narrow one', async () => {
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
])('stays closed after being closed %s', async (_, close, tabs) => {
  const panel = await start(1);
  panel.dispatch({ type: 'open', tab: list });
  close(panel);
  expect(shown(await start(1))).toMatchObject({ tabs, isOpen: false, closedByUser: true });
});

test('only a visible panel moves along to the chat that a request opened; hidden tabs do not replace its own', async () => {
  const panel = await start(2);
  panel.dispatch({ type: 'open', tab: company });
  await panel.enter(1);
  panel.dispatch({ type: 'open', tab: list });
  await panel.enter(3, { keepTabs: true });
  expect(shown(panel)).toMatchObject({ tabs: [list.key], isOpen: true });

  panel.dispatch({ type: 'close tab', key: list.key });
  await panel.enter(2, { keepTabs: true });
  expect(shown(panel)).toMatchObject({ tabs: [company.key], isOpen: true });
  expect(shown(await start(2)).tabs).toEqual([company.key]);

  panel.dispatch({ type: 'open agent', agentId: 3 });
  await panel.enter(1, { keepTabs: true });
  expect(panel.store.getState()).toMatchObject({ agentId: 3, tabs: [{ key: list.key }], isOpen: false });
});

test('does not change a stored panel after the window was disabled, as an example opened in a new chat does', async () => {
  const panel = await start(1);
  panel.dispatch({ type: 'open', tab: list });
  panel.dispatch({ type: 'disable' });
  panel.dispatch({ type: 'close' });
  expect(shown(await start(1))).toMatchObject({ tabs: [list.key], isOpen: true });
});

test('ignores stored state that arrives after the user left the chat', async () => {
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

test('keeps a tab active that was opened while the stored state was loading', async () => {
  const panel = await start(1);
  panel.dispatch({ type: 'open', tab: list });
  const fresh = createPanelStore();
  const reading = fresh.enter(1);
  fresh.dispatch({ type: 'open', tab: company });
  await reading;
  expect(shown(fresh)).toMatchObject({ tabs: [list.key, company.key], activeKey: company.key });
});

test('has one tab for prospect lists, and one for a report before and after it is stored', async () => {
  const { dispatch, store } = await start(1);
  const other = prospectListTab(8, '');
  for (const tab of [list, reportTab({ messageId: 900 }), other]) dispatch({ type: 'open', tab });
  const stored = reportTab({ messageId: '900', reportKey: KEY });
  dispatch({ type: 'open', tab: stored });
  expect(store.getState().tabs).toEqual([other, stored]);
});

test('does not reopen or activate a tab for further records after the user closed or left it', async () => {
  const panel = await start(1);
  const arrive = (tab: ChatCardSidebarTab) => panel.dispatch({ type: 'open', tab, isUpdate: true });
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

test('adds results to the closed panel if there is no room for it', async () => {
  const panel = await start(41);
  panel.dispatch({ type: 'open', tab: list, keepClosed: true });
  expect(shown(panel)).toMatchObject({ tabs: [list.key], isOpen: false });
  panel.dispatch({ type: 'open', tab: customs });
  panel.dispatch({ type: 'open', tab: list, keepClosed: true });
  expect(shown(panel)).toMatchObject({ activeKey: list.key, isOpen: true });
});

test("adds results in the background while the user is typing in a tab or in the agent's settings", async () => {
  const panel = await start(42);
  for (const tab of [list, company]) panel.dispatch({ type: 'open', tab });
  panel.dispatch({ type: 'open', tab: customs, inBackground: true });
  expect(shown(panel)).toMatchObject({ activeKey: company.key, isOpen: true });
  expect(shown(panel).tabs).toContain(customs.key);
  panel.dispatch({ type: 'open agent', agentId: 3 });
  panel.dispatch({ type: 'open', tab: company, inBackground: true });
  expect(panel.store.getState().agentId).toBe(3);
});

test('works without restoring if the storage fails', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  vi.spyOn(getGlobalStorageManager(), 'set').mockRejectedValue(new Error('full'));
  vi.spyOn(getGlobalStorageManager(), 'get').mockRejectedValue(new Error('denied'));
  const panel = await start(1);
  panel.dispatch({ type: 'open', tab: list });
  expect(shown(panel)).toMatchObject({ tabs: [list.key], isOpen: true });
});

test('restores a report key that contains "--"', () => {
  const tab = reportTab({ reportKey: KEY, name: '背调' });
  const panel = { tabs: [tab], activeKey: tab.key, isOpen: true, closedByUser: false };
  expect(panelFromSnapshot(snapshotFromPanel(panel), 1)).toEqual(panel);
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
  ['an invalid entry', null, []],
])('reads %s', (_, tab, tabs) => {
  const stored = { tabs: [tab && { label: '标签', ...tab }] } as Parameters<typeof panelFromSnapshot>[0];
  expect(panelFromSnapshot(stored, 1)?.tabs).toMatchObject(tabs);
});
