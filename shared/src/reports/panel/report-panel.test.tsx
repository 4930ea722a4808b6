import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { useLayoutEffect } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import type { StoreApi } from 'zustand';
import { ChatContext, type ChatContextValue } from '@/conversation/chat-context';
import { IDLE_STREAM_STATE } from '@/conversation/stream-state';
import type { ChatMessage } from '@/conversation/types';
import { Toast } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { messagesOf } from '../../../../service/chat/message-store';
import { chats as seeded } from '../../../../service/chat/seed';
import { testService } from '../../../../service/testing';
import { ReportPreviewSidebar } from './ReportPreviewSidebar';

const service = testService({ as: 'complete' });
const notice = vi.spyOn(Toast, 'show');
beforeEach(() => {
  notice.mockClear();
  for (const level of ['error', 'info', 'warn'] as const) vi.spyOn(console, level).mockReturnValue();
});
let chats: StoreApi<ChatContextValue>;
function Stores() {
  const known = ChatContext.useStoreApi();
  useLayoutEffect(() => {
    chats = known;
  }, [known]);
  return null;
}
const KEY = 'reports/u-complete/check--1105.md';
const CONTENT = { path: '/background-check/reports/content', method: 'GET' as const };

test('shows the preview until the full report is loaded, and offers a retry after a failure', async () => {
  service.faults.add({ ...CONTENT, times: 1 });
  const [onCache, onTitle] = [vi.fn(), vi.fn()];
  const message: ChatMessage = {
    id: 5,
    type: 'SYSTEM',
    message: '',
    report_key: KEY,
    report_preview_markdown: '# 开头\n\n先写好的部分',
  };
  render(
    <ReportPreviewSidebar message={message} onCacheReportMarkdown={onCache} onReportTitleChange={onTitle} />,
    { wrapper: ClientStores },
  );
  expect(screen.getByText('先写好的部分')).toBeTruthy();
  fireEvent.click(await screen.findByRole('button', { name: '重试' }));
  expect(await screen.findByRole('heading', { name: '一、企业概况' })).toBeTruthy();
  expect(screen.queryByRole('alert')).toBeNull();
  expect(onCache).toHaveBeenCalledTimes(1);
  expect(onTitle.mock.calls.flat()).toEqual(['开头', 'Oriel Trading FZE 背景调查报告']);
});

test('shows a failure, not an empty report, when the chat could not be read, and loads again on focus', async () => {
  const [chat] = service.world.get(seeded);
  const answer = messagesOf(service.world, chat!.id).find(({ type }) => type === 'SYSTEM')!;
  answer.report_preview_markdown = '# 开头';
  const heal = service.faults.add({ path: '/chats/:id/messages', method: 'GET', status: 500 });
  render(<ReportPreviewSidebar chatId={chat!.id} messageId={answer.id} />, { wrapper: ClientStores });
  expect(await screen.findByText('报告加载失败')).toBeTruthy();
  heal();
  act(() => void window.dispatchEvent(new Event('focus')));
  expect(await screen.findByRole('heading', { name: '开头' })).toBeTruthy();
});

test('loads the full report before exporting when only the preview is known', async () => {
  service.faults.add({ ...CONTENT, times: 2 });
  const message: ChatMessage = {
    id: 5,
    type: 'SYSTEM',
    message: '',
    report_key: KEY,
    report_preview_markdown: '# 开头\n\n先写好的部分',
  };
  render(<ReportPreviewSidebar message={message} />, { wrapper: ClientStores });
  await screen.findByRole('button', { name: '重试' });
  const save = screen.getByRole('button', { name: '导出为 Word' });
  fireEvent.click(save);
  await waitFor(() =>
    expect(notice.mock.lastCall?.[0]).toMatchObject({ text1: '导出 Word 失败，请稍后再试' }),
  );
  expect(service.sent('POST /files/md-to-docx')).toEqual([]);
  fireEvent.click(save);
  await waitFor(() => expect(service.sent('POST /files/md-to-docx')).toHaveLength(1));
  expect(service.sent('POST /files/md-to-docx')[0]).toMatchObject({
    markdown: expect.stringContaining('企业概况'),
  });
});

test('copies a report without the styles of this page', async () => {
  render(<ReportPreviewSidebar explicitReportKey={KEY} />, { wrapper: ClientStores });
  const text = (await screen.findByRole('heading', { name: '一、企业概况' })).closest('[data-select-all]')!;
  getSelection()?.selectAllChildren(text);
  const setData = vi.fn();
  fireEvent.copy(text, { clipboardData: { setData } });
  const html = Object.fromEntries(setData.mock.calls)['text/html'];
  expect(html).toContain('<h2>一、企业概况</h2>');
  expect(html).not.toContain('class=');
});

test('exports a report whose answer was stopped, also while the chat streams another answer', () => {
  vi.stubGlobal(
    'ResizeObserver',
    vi.fn(function Observer() {
      return { observe: vi.fn(), disconnect: vi.fn() };
    }),
  );
  const stopped: ChatMessage = {
    id: 5,
    type: 'SYSTEM',
    message: '',
    report_generating: true,
    report_preview_markdown: '# 市场分析',
  };
  const panel = () => (
    <>
      <Stores />
      <ReportPreviewSidebar chatId={101} message={stopped} />
    </>
  );
  const { rerender } = render(panel(), { wrapper: ClientStores });
  for (const [currentMid, count] of [[5, 0] as const, [7, 1] as const]) {
    const state = { ...IDLE_STREAM_STATE, isGenerating: true, currentMid };
    act(() => chats.setState({ getSSEStreamState: () => state }));
    rerender(panel());
    expect(screen.queryAllByRole('button', { name: '导出为 PDF' })).toHaveLength(count);
  }
});

test('exports a report once on a double click, and reports a failure', async () => {
  render(<ReportPreviewSidebar explicitReportKey={KEY} />, { wrapper: ClientStores });
  const save = await screen.findByRole('button', { name: '导出为 PDF' });
  service.faults.add({ path: '/files/md-to-pdf', method: 'POST', times: 1 });
  fireEvent.click(save);
  fireEvent.click(save);
  expect(screen.getByRole('button', { name: '导出为 Word' })).toHaveProperty('disabled', true);
  await waitFor(() =>
    expect(notice.mock.lastCall?.[0]).toMatchObject({
      type: 'error',
      text1: '导出 PDF 失败，请稍后再试',
    }),
  );
  expect(service.sent('POST /files/md-to-pdf')).toHaveLength(1);
  await waitFor(() => expect(save).toHaveProperty('disabled', false));
});
