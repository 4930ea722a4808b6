import { act, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { emitCrossPlatformEvent, subscribeCrossPlatformEvent } from '@/platform/events';
import { fitSheetWidth, sheetWidthLimits } from './sheet-width';
import { useReportSheet } from './use-report-sheet';

const start = (opensPressedCards = true) => {
  const { result } = renderHook(() => useReportSheet({ opensPressedCards }));
  /** Labels of the tabs in order; the active one has a star. */
  const shown = () =>
    result.current.sheet.tabs.map(({ key, label }) =>
      key === result.current.sheet.activeKey ? `${label}*` : label,
    );
  return { now: () => result.current, shown };
};

test('opens one tab for each target and activates it when opened again', () => {
  const { now, shown } = start();
  act(() => {
    now().openReport(' a.md ', 'Nordwind', 102);
    now().openCompany(7, 'Lumena', 101);
    now().openConversation(102, ' ');
    now().openReport('a.md', '报告');
    now().openReport(' ', '没有内容');
  });
  expect(shown()).toEqual(['Nordwind*', 'Lumena', '原对话']);
  expect(now().sheet.tabs[0]).toMatchObject({ reportKey: 'a.md', reportChatId: 102 });

  act(() => now().openCompany(7, '别的名字'));
  expect(now().sheet.tabs[1]).toMatchObject({ label: 'Lumena', chatId: 101 });
  act(() => now().openCompany(7, '别的名字', 103));
  expect(now().sheet.tabs[1]).toMatchObject({ label: 'Lumena', chatId: 103 });
  act(() => now().sheet.onCompanyChatScopeChange('bg-company:7', null));
  expect(now().sheet.tabs[1]).not.toHaveProperty('chatId');

  // The chat holds the results of several companies.
  act(() => now().openConversation(102, 'Beta'));
  expect(shown()).toEqual(['Nordwind', 'Lumena', 'Beta*']);
  act(() => now().markBusy((chatId) => chatId === 102));
  expect(now().sheet.tabs[2]?.busy).toBe(true);
  act(() => now().sheet.onCloseTab('bg-company:7'));
  expect(shown()).toEqual(['Nordwind', 'Beta*']);
  act(() => now().closeReport('a.md'));
  act(() => now().sheet.onCloseTab('bg-chat:102'));
  expect(now().sheet).toMatchObject({ tabs: [], activeKey: null });
});

test('opens pressed cards, but not the ones that an answer opens by itself', () => {
  const { now, shown } = start();
  const makesRoom = vi.fn();
  const { remove } = subscribeCrossPlatformEvent('navigation:detailSidebarOpen', makesRoom);
  act(() => {
    emitCrossPlatformEvent('chat:reportPreviewOpen', { chatId: 5, reportKey: 'b.md', byAnswer: true });
    emitCrossPlatformEvent('chat:reportPreviewOpen', { chatId: 5 });
    emitCrossPlatformEvent('chat:companyBasicDetailOpen', { chatId: 5, companyId: NaN, title: '' });
    emitCrossPlatformEvent('chat:chatCardSidebarOpen', { chatId: 5, chatCardId: -1, chatCardName: '' });
  });
  expect(makesRoom).not.toHaveBeenCalled();
  act(() => {
    emitCrossPlatformEvent('chat:reportPreviewOpen', { chatId: 5, reportKey: 'b.md' });
    emitCrossPlatformEvent('chat:reportPreviewOpen', { chatId: 5, mid: '9', reportName: '海关' });
    emitCrossPlatformEvent('chat:companyBasicDetailOpen', { chatId: 5, companyId: 3, title: '' });
    emitCrossPlatformEvent('chat:chatCardSidebarOpen', { chatId: 5, chatCardId: 4, chatCardName: '' });
  });
  remove();
  expect(shown()).toEqual(['报告', '海关', '公司详情', 'AI 分析*']);
  expect(now().sheet.tabs[0]).not.toHaveProperty('reportChatId');
  expect(makesRoom).toHaveBeenCalledTimes(4);

  act(() => {
    now().sheet.onReportTabTitleChange('bg-report:b.md', ' 德国市场 ');
    now().sheet.onReportTabTitleChange('bg-report-msg:5:9', '德国市场');
  });
  expect(shown().slice(0, 2)).toEqual(['德国市场', '海关']);
});

test('activates a conversation that starts by itself, unless the user is typing in the panel', () => {
  const { now, shown } = start();
  act(() => now().offerConversation(1, 'Alpha'));
  act(() => now().offerConversation(2, 'Beta'));
  expect(shown()).toEqual(['Alpha', 'Beta*']);
  document.body.innerHTML = '<aside><textarea>这家公司</textarea></aside>';
  document.querySelector('textarea')?.focus();
  act(() => now().offerConversation(3, 'Gamma'));
  expect(shown()).toEqual(['Alpha', 'Beta*', 'Gamma']);
});

test('keeps the smaller width after the window was narrow', () => {
  expect([1440, 800, 400].map(sheetWidthLimits)).toEqual([
    { min: 320, max: 864 },
    { min: 280, max: 480 },
    { min: 260, max: 260 },
  ]);
  expect([1440, 800, 400].map((width) => fitSheetWidth(null, width))).toEqual([576, 320, 260]);
  expect(fitSheetWidth(fitSheetWidth(800, 1000), 1440)).toBe(600);
});

test('returns the focus to the control that opened the panel', () => {
  const { now } = start();
  const opener = document.body.appendChild(document.createElement('button'));
  opener.addEventListener('click', () => now().openReport('a.md', 'Nordwind'));
  opener.focus();
  act(() => opener.click());
  opener.blur();
  act(() => now().sheet.onCloseAll());
  expect(document.activeElement).toBe(opener);
  opener.remove();
});
