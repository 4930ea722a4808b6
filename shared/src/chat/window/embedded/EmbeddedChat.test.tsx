/*
 * Draws the embedded chat against a test service and checks which conversation the navigation
 * store has selected, what the text field holds and which requests are sent. A probe component
 * beside the chat hands two context stores to module variables, so that a test can act on them as
 * other parts of the app would. A test must therefore draw before it reads either variable. It
 * then moves to another conversation by rendering again with another id, or with null to close the
 * embedded chat.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { useLayoutEffect } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import type { StoreApi } from 'zustand';
import { ChatContext, type ChatContextValue } from '@/conversation/chat-context';
import { EmbeddedChat } from '@/conversation/slots';
import { navigationContext, type NavigationContextValue } from '@/navigation/navigation-context';
import type { ChatConversation } from '@/navigation/types';
import { emitCrossPlatformEvent } from '@/platform/events';
import { Toast } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { navigation } from '@/routing/navigation';
import { startRouter } from '@/testing/start-router';
import { testService } from '../../../../../service/testing';
import '../../fill-slots';

const service = testService({ as: 'complete' });
const notice = vi.spyOn(Toast, 'show');
let chat: StoreApi<ChatContextValue>;
let shell: StoreApi<NavigationContextValue>;
function Stores() {
  const stores = [ChatContext.useStoreApi(), navigationContext.useStoreApi()] as const;
  // Without a dependency list this runs after each render of the probe, and as a layout effect it
  // has run before `render` returns, so a test does not act on the stores of the test before it.
  // `void` drops the assigned array, because an effect may return only a cleanup function.
  useLayoutEffect(() => void ([chat, shell] = stores));
  return null;
}
beforeEach(() => {
  for (const level of ['error', 'info', 'warn'] as const) vi.spyOn(console, level).mockReturnValue();
  vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockReturnValue(100);
  vi.spyOn(Element.prototype, 'clientHeight', 'get').mockReturnValue(900);
});

/**
 * The probe stays in place when `shown` is null, so the stores remain reachable while the embedded
 * chat is unmounted. The name passed here counts only for a chat that has neither a record nor a
 * list entry.
 */
const page = (shown: number | null) => (
  <>
    <Stores />
    {shown === null ? null : <EmbeddedChat chat={{ id: shown, name: '原对话' }} />}
  </>
);
/**
 * Waits for the chat list, because opening depends on whether the id is listed. The returned
 * function renders into the same providers, so selection and typed text carry over from one id to
 * the next.
 */
async function draw(id: number | null) {
  startRouter('/bgcheck');
  const { rerender } = render(page(id), { wrapper: ClientStores });
  await waitFor(() => expect(shell.getState().chatListLoaded).toBe(true));
  return (next: number | null) => rerender(page(next));
}
/**
 * Looks the field up anew on each call: another id remounts the embedded chat, and an element held
 * from before would be detached.
 */
const box = () => screen.findByRole<HTMLTextAreaElement>('textbox');

test('opens its chat and keeps text typed in other chats', async () => {
  const show = await draw(null);
  // Chat 101 is selected through the store while no embedded chat is drawn, so the text belongs to
  // 101 before 102 is opened.
  act(() => shell.getState().handlerSelectConversationById(101));
  act(() => shell.getState().setChatInput('写到一半'));
  show(102);
  expect((await box()).value).toBe('');
  expect(shell.getState().selectedConversation?.name).toBe('Nordwind Leuchten 背景调查');
  show(101);
  await waitFor(async () => expect((await box()).value).toBe('写到一半'));

  // The store now selects 102 although the embedded chat was drawn for 101. It must show the
  // notice instead of the wrong chat, and the button must select 101 again.
  act(() => shell.getState().handlerSelectConversationById(102));
  expect(screen.getByText('正在打开对话…')).toBeTruthy();
  fireEvent.click(screen.getByRole('button', { name: '重新打开' }));
  expect(await box()).toBeTruthy();
  expect(shell.getState().selectedConversationId).toBe(101);
});

test('shows approvals stored since the chat was last open', async () => {
  const show = await draw(102);
  await box();
  // The record must have been requested during the first opening, otherwise the second one would
  // not test what is left of an earlier reading.
  await waitFor(() => expect(service.requests.some(({ path }) => path === '/chats/102')).toBe(true));
  show(null);
  const contacts_auto_approve_before = '2999-01-01T00:00:00';
  const agree = (one: ChatConversation) => (one.id === 102 ? { ...one, contacts_auto_approve_before } : one);
  // Only the list entry gets the new field. Opening prefers a reading's data to the list entry, so
  // data kept from the first opening would hide the approval.
  act(() => shell.getState().setConversations((chats) => chats.map(agree)));
  await act(() => new Promise((done) => setTimeout(done, 0)));
  show(102);
  await box();
  expect(shell.getState().selectedConversation).toMatchObject({ contacts_auto_approve_before });
});

test("keeps the chat page's own chat while another one is open in an embedded window", async () => {
  const show = await draw(null);
  // Visiting 101 on the chat page makes it that page's own chat; leaving for another route must
  // not change this.
  act(() => navigation.navigate('/chat/101'));
  act(() => navigation.navigate('/bgcheck'));
  show(102);
  await box();
  // Closing and opening again covers the case in which 102 is still the selected chat when it is
  // opened.
  show(null);
  show(102);
  await box();
  act(() => emitCrossPlatformEvent('chat:titleUpdated', { chatId: 102, title: '新标题' }));
  // The path has no id, so the page has to find its way back to 101 by itself, although 102 was
  // selected and has just been renamed.
  act(() => navigation.navigate('/chat'));
  expect(shell.getState().selectedConversationId).toBe(101);
  expect(window.location.hash).toBe('#/chat/101');
});

test('handles requests for its own chat, also if it is not listed, and leaves the others in the queue', async () => {
  // Only the messages of 999 get an answer here. Its record is not available and it is not in the
  // list, so the name falls back to the one in the prop.
  service.faults.add({ path: '/chats/999/messages', method: 'GET', body: { data: [] } });
  await draw(999);
  await box();
  expect(shell.getState().selectedConversation?.name).toBe('原对话');
  const { enqueueComposerIntent, peekPendingComposerIntent } = chat.getState();
  act(() => enqueueComposerIntent({ forceNewChat: true, presetChatInput: '不在这里' }));
  expect(peekPendingComposerIntent()?.presetChatInput).toBe('不在这里');
  // Queued behind the request for a new chat, which is still waiting. The embedded chat must take
  // its own request all the same.
  act(() => enqueueComposerIntent({ targetConversationId: 999, presetChatInput: '再找一批' }));
  await waitFor(async () => expect((await box()).value).toBe('再找一批'));
  act(() =>
    enqueueComposerIntent({ reuseCurrentConversation: true, presetChatInput: '深度背调', autoSend: true }),
  );
  await waitFor(() => expect(service.sent('POST /chats/999/messages')).toHaveLength(1));
});

test('never sends a request for a deleted chat in the next one', async () => {
  const show = await draw(999);
  await screen.findByText('该对话已不存在，可能已被删除');
  const { enqueueComposerIntent, peekPendingComposerExtras } = chat.getState();
  const request = { reuseCurrentConversation: true, autoSend: true, presetChatInput: '挖掘联系人' };
  // The request names no chat, only "the current one", so the next chat to be drawn could mistake
  // it for its own.
  act(() => enqueueComposerIntent(request));
  show(101);
  await box();
  // Extras that are still pending once 101 has its text field show that 101 did not take the
  // request over.
  expect(peekPendingComposerExtras()).not.toBeNull();
});

test('tells where a card can be opened that the embedded window cannot show', async () => {
  await draw(102);
  await box();
  // The side panel, which listens to the event, loads after the start.
  await waitFor(() => {
    // Emitted again on each retry, because an event sent before the listener exists is lost.
    act(() => emitCrossPlatformEvent('chat:reportPreviewOpen', { chatId: 102, reportKey: 'a.md' }));
    expect(notice.mock.lastCall?.[0]).toMatchObject({ type: 'info', text1: '报告请到「对话」页查看' });
  });
});

test('stays open while its record, which could not be read, is read again', async () => {
  service.faults.add({ path: '/chats/999/messages', method: 'GET', body: { data: [] } });
  await draw(999);
  const field = await box();
  // Slows the second reading down, so that there is a time in which the chat is drawn while its
  // record is loading.
  service.faults.add({ path: '/chats/999', method: 'GET', slow: 50 });
  const countReads = () => service.requests.filter(({ path }) => path === '/chats/999').length;
  const before = countReads();
  fireEvent(window, new Event('online'));
  await waitFor(() => expect(countReads()).toBeGreaterThan(before));
  // The very same element must still be in the document. Finding some text field would not be
  // enough, as a spinner in between would have replaced the window with a new one.
  expect(field.isConnected).toBe(true);
});
