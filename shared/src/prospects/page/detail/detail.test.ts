import { expect, it } from 'vitest';
import { chatTab, companyTab, filterTabs, NO_TABS, openTab, reportTab } from './detail-tabs';
import { detailPanelLimits, fitDetailPanel } from './panel-width';

it('each record has one tab, which closes with its company', () => {
  const opened = [
    companyTab({ id: 1, domain: 'a.example' }),
    chatTab(1, 101, { id: 1, chats: [{ chat_id: 101, chat: { id: 101, name: '背调' } }] }),
    reportTab(1, { id: 5, key: 'a.md' }),
    companyTab({ id: 12 }),
    chatTab(1, '101', undefined),
    companyTab({ id: 1, display_name: 'A GmbH' }, { edit: true }),
  ].reduce(openTab, NO_TABS);
  expect(opened.tabs.map(({ label }) => label)).toEqual(['A GmbH', '背调', 'Report 5', 'Company 12']);
  expect(opened.tabs[0]).toHaveProperty('editRequestId');
  expect(opened.activeKey).toBe('company-1');
  const left = filterTabs(opened, ({ companyId }) => companyId !== 1);
  expect(left).toMatchObject({ tabs: [{ label: 'Company 12' }], activeKey: 'company-12' });
});

it.each([
  { page: 1000, min: 260, max: 850, first: 500 },
  { page: 1400, min: 320, max: 1190, first: 700 },
  { page: 500, min: 260, max: 425, first: 320 },
])('limits the panel on a page of $page px', ({ page, min, max, first }) => {
  expect(detailPanelLimits(page)).toEqual({ min, max });
  expect([null, 10, 5000].map((width) => fitDetailPanel(width, page))).toEqual([first, min, max]);
});
