import { act, cleanup, fireEvent, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, test, vi } from 'vitest';
import { messagesOf } from '../../../../service/chat/message-store';
import { chats } from '../../../../service/chat/seed';
import { packageOf } from '../../../../service/credit/packages';
import { grantMembership } from '../../../../service/credit/purchase';
import { testService } from '../../../../service/testing';
import { isAutoOpenSuspended } from '@/platform/auto-open';
import { emitCrossPlatformEvent } from '@/platform/events';
import { Toast } from '@/platform/toast';
import type { ComposerAttachment } from '../attachments/attachment';
import {
  getReferencedFiles,
  setPendingFileReferences,
  setReferencedFiles,
} from '@/conversation/library/file-reference-draft';
import { setLastPrompt } from '@/conversation/last-prompt';
import { createNavigationStore } from '@/navigation/create-navigation-store';
import { composerOf, type ComposerStores } from './composer-store';
import { watchFailedMessages } from './failed-messages';
import { forgetSends } from './recent-sends';
import { box, holdPosts, openChat, openComposer, messageTexts, submit } from './testing/composer-page';

const service = testService({ as: 'complete' });
const notice = vi.spyOn(Toast, 'show');
const notices = () => notice.mock.calls.map(([{ text1, text2 }]) => [text1, text2].filter(Boolean).join(' '));
const SAVED = 105;
let nth = 0;
/** Unique for each test, because the same text is not sent twice within three seconds. */
const question = (words = '想了解付款方式') => `${words} ${(nth += 1)}`;

beforeEach(() => {
  for (const level of ['error', 'info', 'warn'] as const) vi.spyOn(console, level).mockReturnValue();
  notice.mockClear();
  URL.createObjectURL = (file) => `blob:${(file as File).name}`;
  URL.revokeObjectURL = () => {};
  setReferencedFiles([]);
});

const REPORT = {
  source: 'report',
  key: 'files/a.md',
  file_id: 7,
  origin_file_name: '报告.md',
  mime_type: 'text/markdown',
} as const;
const QUOTE = { type: 'company_basic', id: 3, display_name: 'Muster GmbH' } as const;
const pdf = (name: string) => new File(['%PDF'], name, { type: 'application/pdf' });
const drop = (...files: File[]) =>
  fireEvent.drop(document.body, { dataTransfer: { files, types: ['Files'] } });
async function uploaded(name: string): Promise<void> {
  await screen.findByText(name);
  await waitFor(() => expect(screen.queryByRole('progressbar')).toBeNull());
}

const isSendOff = () => screen.getByRole('button', { name: '发送' }).getAttribute('aria-disabled') === 'true';

test('shows the first message at once, creates only one chat, and keeps the text box mounted', async () => {
  const page = await openComposer();
  act(() => page.stores.navigation.getState().setSelectedOrgMemberUserId('u-quota'));
  const field = box();
  const text = question();
  const answer = holdPosts('/web/chats');
  service.faults.add({ path: '/chats', method: 'GET', status: 500 });
  submit(page, text);
  expect(messageTexts()).toEqual([text]);
  expect(field.value).toBe('');
  // Other windows then do not restore the text.
  expect(page.stores.navigation.getState().creatingNewChat).toBe(true);
  submit(page, '还有');
  await act(() => page.composer.sendComposerMessage('别的屏幕的请求'));
  expect(page.composer.text()).toContain('还有');
  drop(pdf('报价.pdf'));
  await uploaded('报价.pdf');
  act(() => setReferencedFiles([REPORT]));
  answer();
  await waitFor(() => expect(page.stores.navigation.getState().selectedConversationId).toBeGreaterThan(0));
  await waitFor(() => expect(messageTexts().length).toBe(2));
  expect(service.sent('POST /chats')).toEqual([{ name: '新对话' }]);
  expect(messageTexts()[0]).toBe(text);
  expect(box()).toBe(field);
  expect(field.value).toContain('还有');
  // The list shows the current user's chats again.
  const { conversations, selectedConversationId, ...shell } = page.stores.navigation.getState();
  expect(shell).toMatchObject({ creatingNewChat: false, selectedOrgMemberUserId: null });
  // The new chat is listed although reloading the list failed.
  expect(conversations.map(({ id }) => id).indexOf(selectedConversationId)).toBe(1);
  // What was added meanwhile has moved to the new chat.
  for (const name of ['报价.pdf', '报告.md']) expect(screen.getByText(name)).toBeTruthy();
  act(() => page.stores.navigation.getState().handleNewChat());
  for (const name of ['报价.pdf', '报告.md']) expect(screen.queryByText(name)).toBeNull();
  expect([page.composer.text(), ...messageTexts()]).toEqual(['']);
});

test('restores the draft in front of newer text when the chat cannot be created', async () => {
  const page = await openComposer();
  service.faults.add({ path: '/chats', method: 'POST', status: 500 });
  drop(pdf('报价.pdf'));
  await uploaded('报价.pdf');
  act(() => {
    setReferencedFiles([REPORT]);
    page.stores.chat.getState().setComposerQuotes([QUOTE]);
  });
  const text = question();
  const answer = holdPosts('/web/chats');
  submit(page, text);
  expect(screen.queryByText('报价.pdf')).toBeNull();
  act(() => page.composer.setText('后来写的'));
  submit(page, '后来写的');
  expect(notices()).toEqual(['上一个新对话还在创建，请稍候再发']);
  notice.mockClear();
  answer();
  await waitFor(() => expect(box().value).toBe(`${text}\n后来写的`));
  expect(messageTexts()).toEqual([]);
  for (const name of ['报价.pdf', '报告.md', 'Muster GmbH']) expect(screen.getByText(name)).toBeTruthy();
  expect(notices()).toHaveLength(1);
});

test('reuses a chat whose creation succeeded although the response was lost', async () => {
  const unused = service.world.get(chats).find(({ id }) => id === SAVED)!;
  Object.assign(unused, { name: '新对话', latest_message: '', agent_id: null, is_pinned: true });
  const page = await openComposer();
  const before = service.world.get(chats).length;
  service.faults.add({ path: '/chats', method: 'POST', cutAfter: 0, times: 1 });
  const text = question();
  submit(page, text);
  await waitFor(() => expect(notices()).toHaveLength(1));
  await waitFor(() => expect(box().value).toBe(text));
  const made = Math.max(...service.world.get(chats).map(({ id }) => id));
  // Created meanwhile on another device: a chat in use, one with a name, and one with an agent.
  const others = [{ latest_message: '有货吗' }, { name: '报价' }, { agent_id: 21 }];
  service.world.get(chats).push(...others.map((more, index) => ({ ...unused, id: 9000 + index, ...more })));
  submit(page, text);
  await waitFor(() => expect(messageTexts()).toContain(text));
  await waitFor(() => expect(page.composer.getState().isCreating).toBe(false));
  expect(service.world.get(chats)).toHaveLength(before + 1 + others.length);
  await waitFor(() => expect(service.sent(`POST /chats/${made}/messages`)).toHaveLength(1));
  await waitFor(() => expect(page.composer.isBusy(made)).toBe(false));
  // The next question gets its own chat, even if that one is still empty, as after a refusal.
  const used = service.world.get(chats).find(({ id }) => id === made)!;
  Object.assign(used, { name: '新对话', latest_message: '' });
  act(() => page.stores.navigation.getState().handleNewChat());
  submit(page, question());
  await waitFor(() => expect(page.composer.getState().isCreating).toBe(false));
  expect(service.world.get(chats)).toHaveLength(before + 2 + others.length);
});

test.each([{ isCreated: false }, { isCreated: true }])(
  'replaces a request for a chat that gets no answer, without creating a second chat: %o',
  async ({ isCreated }) => {
    const page = await openComposer();
    const before = service.world.get(chats).length;
    const { fetch } = globalThis;
    let isHeld = true;
    globalThis.fetch = async (input, init) => {
      if (!isHeld || init?.method !== 'POST') return fetch(input, init);
      isHeld = false;
      if (isCreated) await fetch(input, init);
      return new Promise((_, reject) => {
        init.signal?.addEventListener('abort', () => reject(init.signal?.reason as Error));
      });
    };
    vi.useFakeTimers({ shouldAdvanceTime: true });
    service.faults.add({ path: '/chats', method: 'POST', slow: 500 });
    const text = question();
    submit(page, text);
    await vi.advanceTimersByTimeAsync(7000);
    expect(page.composer.getState().isCreating).toBe(true);
    await vi.advanceTimersByTimeAsync(2000);
    await waitFor(() => expect(page.composer.getState().isCreating).toBe(false));
    vi.useRealTimers();
    expect(messageTexts()).toContain(text);
    expect(notices()).toEqual([]);
    expect(service.world.get(chats)).toHaveLength(before + 1);
  },
);

test.each(['', '后来'])(
  'restores the draft without breaking the word being composed after "%s"',
  async (typed) => {
    const page = await openComposer();
    service.faults.add({ path: '/chats', method: 'POST', status: 500 });
    const text = question();
    const answer = holdPosts('/web/chats');
    submit(page, text);
    act(() => page.composer.setText(typed));
    fireEvent.compositionStart(box());
    fireEvent.change(box(), { target: { value: `${typed}写的` } });
    answer();
    await waitFor(() => expect(page.composer.text()).toContain(text));
    fireEvent.compositionEnd(box());
    expect(page.composer.text()).toBe(`${text}\n${typed}写的`);
  },
);

test('a first message that is refused stays in its new chat, and can be changed', async () => {
  const page = await openComposer();
  service.faults.add({ path: '/chats/:id/messages', method: 'POST', status: 402, code: 40001, times: 1 });
  act(() => setReferencedFiles([REPORT]));
  const text = question();
  submit(page, text);
  await waitFor(() => expect(box().value).toBe(text));
  expect(getReferencedFiles()).toEqual([REPORT]);
  const { selectedConversationId } = page.stores.navigation.getState();
  expect(page.stores.chat.getState().getMessagesFromMemory(selectedConversationId)).toMatchObject([
    { message: text, failed: true },
  ]);
});

test('leaves a failed message in its chat while the next one is being composed', async () => {
  const page = await openComposer();
  await openChat(page, SAVED);
  service.faults.add({ path: '/chats/:id/messages', method: 'POST', status: 402, code: 40001, times: 1 });
  submit(page, question());
  act(() => box().focus());
  fireEvent.compositionStart(box());
  fireEvent.change(box(), { target: { value: '下一句' } });
  const messages = () => page.stores.chat.getState().getMessagesFromMemory(SAVED);
  await waitFor(() => expect(messages().at(-1)?.failed).toBe(true));
  fireEvent.compositionEnd(box());
  expect(page.composer.text()).toBe('下一句');
});

test('a word that is being composed stays in its chat when another one opens', async () => {
  const page = await openComposer();
  await openChat(page, SAVED);
  act(() => box().focus());
  fireEvent.compositionStart(box());
  fireEvent.change(box(), { target: { value: '写到一半' } });
  // Browsers end a composition when its field loses the focus.
  box().addEventListener('blur', ({ target }) => fireEvent.compositionEnd(target as Element), { once: true });
  await openChat(page, 101);
  expect(page.composer.text()).toBe('');
  await openChat(page, SAVED);
  expect(page.composer.text()).toBe('写到一半');
});

test('does not put a failed message into the text box of another chat', async () => {
  const page = await openComposer();
  await openChat(page, SAVED);
  const release = service.hold('POST /chats/:id/messages');
  service.faults.add({ path: '/chats/:id/messages', method: 'POST', status: 402, code: 40001, times: 1 });
  submit(page, question());
  await openChat(page, 101);
  release();
  const messages = () => page.stores.chat.getState().getMessagesFromMemory(SAVED);
  await waitFor(() => expect(messages().at(-1)?.failed).toBe(true));
  expect(page.composer.text()).toBe('');
});

test('can send a first word that is still being composed', async () => {
  await openComposer();
  expect(isSendOff()).toBe(true);
  fireEvent.compositionStart(box());
  fireEvent.change(box(), { target: { value: '你好' } });
  expect(isSendOff()).toBe(false);
  fireEvent.change(box(), { target: { value: '' } });
  fireEvent.compositionEnd(box());
  expect(isSendOff()).toBe(true);
});

test('keeps text written to an agent with that agent while another chat is being created', async () => {
  const page = await openComposer();
  const { navigation } = page.stores;
  const text = question();
  const answer = holdPosts('/web/chats');
  submit(page, text);
  act(() => navigation.getState().addNewChat('Luna', 21));
  act(() => page.composer.setText('给 Luna'));
  answer();
  await waitFor(() => expect(navigation.getState().creatingNewChat).toBe(false));
  expect(navigation.getState()).toMatchObject({
    selectedConversation: { agent_id: 21 },
    chatInput: '给 Luna',
    drafts: { new_21: '给 Luna' },
  });
  // Also after a restart while that agent's own chat is being created.
  holdPosts('/web/chats');
  submit(page, '给 Luna');
  cleanup();
  const again = await openComposer();
  act(() => again.stores.navigation.getState().addNewChat('Luna', 21));
  await waitFor(() => expect(again.composer.text()).toBe('给 Luna'));
});

test.each([
  ['a second new chat', -1],
  ['an earlier chat', SAVED],
])('keeps text written in %s there while the first one is being created', async (_, other) => {
  const page = await openComposer();
  const { navigation } = page.stores;
  const text = question();
  const answer = holdPosts('/web/chats');
  submit(page, text);
  if (other === SAVED) await openChat(page, SAVED);
  else act(() => navigation.getState().handleNewChat());
  expect(messageTexts()).not.toContain(text);
  act(() => page.composer.setText('另一个问题'));
  answer();
  await waitFor(() => expect(navigation.getState().creatingNewChat).toBe(false));
  expect(navigation.getState()).toMatchObject({ selectedConversationId: other, chatInput: '另一个问题' });
  const created = Math.max(...service.world.get(chats).map(({ id }) => id));
  await openChat(page, created);
  expect(messageTexts()).toContain(text);
  expect(page.composer.text()).toBe('');
});

test('can send in other chats while a chat is being created, and restores the question after a restart', async () => {
  const page = await openComposer();
  drop(pdf('询价.pdf'));
  await uploaded('询价.pdf');
  const text = question();
  const answer = holdPosts('/web/chats');
  submit(page, text);
  await openChat(page, SAVED);
  submit(page, question());
  await waitFor(() => expect(service.sent(`POST /chats/${SAVED}/messages`)).toHaveLength(1));

  cleanup();
  const again = await openComposer();
  await waitFor(() => expect(again.composer.text()).toBe(text));
  expect(await screen.findByText('询价.pdf')).toBeTruthy();
  answer();
});

test('keeps attachments with their chat and restores them after a restart', async () => {
  const page = await openComposer();
  await openChat(page, SAVED);
  drop(pdf('报价.pdf'));
  await uploaded('报价.pdf');
  act(() => {
    setReferencedFiles([{ ...REPORT, key: 'files/b.md', file_id: 8, origin_file_name: '旧报告.md' }, REPORT]);
    page.stores.chat.getState().setComposerQuotes([{ ...QUOTE, id: 4, display_name: 'Vela Srl' }, QUOTE]);
  });
  await userEvent.click(screen.getByRole('button', { name: '移除引用文件 旧报告.md' }));
  await userEvent.click(screen.getByRole('button', { name: '移除引用 Vela Srl' }));
  const all = ['报价.pdf', '报告.md', 'Muster GmbH'];
  // No announcement interrupts a message that is being prepared.
  expect(isAutoOpenSuspended()).toBe(true);
  await openChat(page, 101);
  for (const name of all) expect(screen.queryByText(name)).toBeNull();
  expect(isAutoOpenSuspended()).toBe(false);

  cleanup();
  const again = await openComposer();
  await openChat(again, SAVED);
  for (const name of all) expect(await screen.findByText(name)).toBeTruthy();
  submit(again, question());
  await waitFor(() => expect(service.sent(`POST /chats/${SAVED}/messages`)).toHaveLength(1));
  expect(service.sent(`POST /chats/${SAVED}/messages`)[0]).toMatchObject({
    files: [{ origin_file_name: '报价.pdf' }, { file_id: 7 }],
    quotes: [QUOTE],
  });
  // A running answer would interfere with the next test.
  await waitFor(() => expect(again.composer.isBusy(SAVED)).toBe(false));
});

test('dialogs wait while a file has just been added, not as long as it stays in the text box', async () => {
  await openComposer();
  vi.useFakeTimers({ shouldAdvanceTime: true });
  act(() => setReferencedFiles([REPORT]));
  await waitFor(() => expect(isAutoOpenSuspended()).toBe(true));
  await vi.advanceTimersByTimeAsync(5000);
  vi.useRealTimers();
  expect(isAutoOpenSuspended()).toBe(false);
});

const signOut = ({ stores }: Awaited<ReturnType<typeof openComposer>>) =>
  act(async () => {
    window.dispatchEvent(new Event('UzoLogout'));
    await stores.auth.getState().clearAuthData();
  });
const isReportStored = () =>
  waitFor(() => expect(localStorage.getItem('sw.draft.with_u-complete_new')).toContain('报告.md'));
test('a question whose user signs out while its chat is being created is restored when he signs in again, not before', async () => {
  const page = await openComposer();
  const text = question();
  act(() => setReferencedFiles([REPORT]));
  await isReportStored();
  const answer = holdPosts('/web/chats');
  const sent = page.composer.sendComposerMessage(text);
  await signOut(page);
  answer();
  expect(await act(() => sent)).toBe(false);
  expect(getReferencedFiles()).toEqual([]);
  cleanup();
  service.signIn('complete');
  const again = await openComposer();
  await waitFor(() => expect(again.composer.text()).toBe(text));
  expect(await screen.findByText('报告.md')).toBeTruthy();
});

test('a question that had not been sent when its user signed out is in its chat and in the text box when he signs in again', async () => {
  const page = await openComposer();
  await openChat(page, SAVED);
  const text = question();
  act(() => setReferencedFiles([REPORT]));
  service.faults.add({ path: '/chats/:id/stream-status', slow: 2000 });
  submit(page, text);
  await signOut(page);
  expect(getReferencedFiles()).toEqual([]);
  cleanup();
  service.signIn('complete');
  service.faults.clear();
  const again = await openComposer();
  await openChat(again, SAVED);
  await waitFor(() => expect(box().value).toBe(text));
  expect(await screen.findByText('报告.md')).toBeTruthy();
  expect(screen.getByText(text, { selector: 'li' }).dataset['failed']).toBe('true');
  expect(service.sent('POST /chats/105/messages')).toEqual([]);
});

test('a question returns to the text box if signing out fails while its chat is being created', async () => {
  const page = await openComposer();
  const text = question();
  const answer = holdPosts('/web/chats');
  submit(page, text);
  const removal = vi.spyOn(Storage.prototype, 'removeItem').mockImplementation(() => {
    throw new Error('denied');
  });
  await expect(signOut(page)).rejects.toThrow();
  removal.mockRestore();
  answer();
  await waitFor(() => expect(box().value).toBe(text));
  expect(messageTexts()).toEqual([]);
  expect(page.composer.getState().isCreating).toBe(false);
});

test('restores attachments after signing out and in', async () => {
  const page = await openComposer();
  drop(pdf('报价.pdf'));
  await uploaded('报价.pdf');
  act(() => setReferencedFiles([REPORT]));
  await isReportStored();
  await signOut(page);
  await waitFor(() => expect(screen.queryByText('报告.md')).toBeNull());
  cleanup();
  service.signIn('complete');
  await openComposer();
  for (const name of ['报价.pdf', '报告.md']) expect(await screen.findByText(name)).toBeTruthy();
});

test.each<[string, (stores: ComposerStores) => Promise<unknown>]>([
  [
    'another user has signed in after a lost session',
    async ({ auth }) => {
      service.signIn('password');
      const [accessToken = '', refreshToken = '', userId = ''] = [
        'access_token',
        'refresh_token',
        'user_id',
      ].map((key) => localStorage.getItem(`sw.auth.${key}`) ?? undefined);
      await auth.getState().setAuthData({ accessToken, refreshToken, userId, expiresAt: new Date(2999, 0) });
    },
  ],
  [
    'a page without these stores',
    async (stores) => composerOf({ ...stores, navigation: createNavigationStore(stores.auth).store }),
  ],
])("a new composer does not contain the previous one's companies: %s", async (_, replace) => {
  const page = await openComposer();
  const { stores } = page;
  await openChat(page, 102);
  act(() => stores.chat.getState().setComposerQuotes([QUOTE]));
  await act(() => replace(stores));
  expect(stores.chat.getState().composerQuotes).toEqual([]);
});

test('a file that is added before anything else happens in a new composer stays while the user types', async () => {
  const { stores } = await openComposer();
  const composer = composerOf({ ...stores, navigation: createNavigationStore(stores.auth).store });
  const arriving = { localUri: 'a', uploadStatus: 'uploading', displayName: 'a.pdf', kind: 'file' };
  const attachments = [arriving as ComposerAttachment];
  composer.attachments.setState({ attachments });
  composer.setText('报价');
  expect(composer.attachments.getState().attachments).toEqual(attachments);
});

test('restores a failed message for editing; sending it from either place removes the other copy', async () => {
  const page = await openComposer();
  await openChat(page, SAVED);
  const before = messageTexts().length;
  const path = '/chats/:id/messages';
  for (const resendFrom of ['chat', 'composer']) {
    service.faults.add({ path, method: 'POST', status: 402, code: 40_001, times: 1 });
    const text = question();
    drop(pdf('报价.pdf'));
    await uploaded('报价.pdf');
    act(() => {
      setReferencedFiles([REPORT]);
      page.stores.chat.getState().setComposerQuotes([QUOTE]);
    });
    submit(page, text);
    await waitFor(() => expect(box().value).toBe(text));
    const failed = page.stores.chat.getState().getMessagesFromMemory(SAVED).at(-1);
    expect(failed).toMatchObject({ message: text, failed: true, quotes: [QUOTE] });
    if (resendFrom === 'chat')
      await act(() => page.stores.chat.getState().resendMessage(SAVED, failed?.id ?? 0));
    else await userEvent.type(box(), '{Enter}');
    await waitFor(() => expect(page.composer.isBusy(SAVED)).toBe(false));
    expect(box().value).toBe('');
    for (const name of ['报价.pdf', '报告.md', 'Muster GmbH']) expect(screen.queryByText(name)).toBeNull();
    expect(messageTexts().filter((row) => row === text)).toHaveLength(1);
    expect(service.sent(`POST /chats/${SAVED}/messages`).at(-1)).toMatchObject({
      message: text,
      files: [{ origin_file_name: '报价.pdf' }, { file_id: 7 }],
      quotes: [QUOTE],
    });
  }
  await waitFor(() => expect(messageTexts()).toHaveLength(before + 4));
});

test('removes only the failed message that is sent again, not newer text', async () => {
  const page = await openComposer();
  await openChat(page, SAVED);
  const refused = async () => {
    service.faults.add({ path: '/chats/:id/messages', method: 'POST', status: 402, code: 40_001, times: 1 });
    const text = question();
    submit(page, text);
    await waitFor(() => expect(box().value).toBe(text));
    return text;
  };
  const isSent = () => waitFor(() => expect(page.composer.isBusy(SAVED)).toBe(false));
  const changed = await refused();
  submit(page, `${changed}，改过的`);
  await isSent();
  const same = await refused();
  submit(page, same);
  await isSent();
  expect(messageTexts()).toContain(changed);
  expect(messageTexts()).toContain(`${changed}，改过的`);
  // The same text with another file is a different question.
  const words = await refused();
  drop(pdf('报价.pdf'));
  await uploaded('报价.pdf');
  submit(page, words);
  await isSent();
  expect(messageTexts().filter((row) => row === words)).toHaveLength(2);
  for (const files of [[], [REPORT]]) {
    act(() => setReferencedFiles(files));
    await refused();
    act(() => page.composer.setText('别的问题'));
    const last = page.stores.chat.getState().getMessagesFromMemory(SAVED).at(-1);
    await act(() => page.stores.chat.getState().resendMessage(SAVED, last?.id ?? 0));
    await isSent();
    expect(page.composer.text()).toBe('别的问题');
  }
});

test('a failed message that had arrived is not sent again although the chat has not been read since', async () => {
  const page = await openComposer();
  act(() => page.stores.navigation.getState().handlerSelectConversationById(SAVED));
  const stored = messagesOf(service.world, SAVED);
  const [last, text] = [stored.at(-1)!, question()];
  stored.push({ ...last, id: last.id + 1000, type: 'USER', message: text });
  const failed = { id: 'w1', type: 'USER', message: text, failed: true, after: last.id } as const;
  act(() => page.stores.chat.getState().setMessages(SAVED, () => [failed]));
  expect(await act(() => page.composer.sendComposerMessage(text))).toBe(true);
  expect(service.sent(`POST /chats/${SAVED}/messages`)).toEqual([]);
  expect(messageTexts().filter((row) => row === text)).toHaveLength(1);
});

test('restores a failed message in chat and composer after a restart; deleting it in the chat keeps the draft, resending removes it', async () => {
  const page = await openComposer();
  await openChat(page, SAVED);
  const deleted = question();
  submit(page, deleted);
  await waitFor(() => expect(page.composer.isBusy(SAVED)).toBe(false));
  forgetSends();
  service.faults.add({ path: '/chats/:id/messages', method: 'POST', status: 402, code: 40001, times: 2 });
  submit(page, deleted);
  await waitFor(() => expect(box().value).toBe(deleted));
  // The same question, asked before, stays.
  expect(messageTexts().filter((row) => row === deleted)).toHaveLength(2);
  const { setMessages } = page.stores.chat.getState();
  act(() => setMessages(SAVED, (messages) => [...messages]));
  expect(box().value).toBe(deleted);
  const other = { id: 9999, type: 'USER', message: '另一台设备上的问题' } as const;
  act(() => setMessages(SAVED, (messages) => [...messages.filter(({ failed }) => !failed), other]));
  expect(box().value).toBe(deleted);

  act(() => setReferencedFiles([REPORT]));
  submit(page, deleted);
  await waitFor(() => expect(box().value).toBe(deleted));
  window.dispatchEvent(new Event('pagehide'));
  cleanup();
  const next = await openComposer();
  await openChat(next, SAVED);
  await waitFor(() => expect(box().value).toBe(deleted));
  await screen.findByText('报告.md');
  const failed = next.stores.chat.getState().getMessagesFromMemory(SAVED).at(-1);
  await act(() => next.stores.chat.getState().resendMessage(SAVED, failed?.id ?? 0));
  await waitFor(() => expect(box().value).toBe(''));
  expect(screen.queryByText('报告.md')).toBeNull();
});

test('a restored draft disappears when its failed message is sent again at once', async () => {
  const { stores, composer } = await openComposer();
  const { store: navigation } = createNavigationStore(stores.auth);
  const { setMessages } = stores.chat.getState();
  const message = { id: 'w1', type: 'USER', message: question() } as const;
  setMessages(SAVED, () => [{ ...message, failed: true }]);
  navigation.getState().handlerSelectConversationById(SAVED);
  navigation.getState().setChatInput(message.message);
  const stop = watchFailedMessages({ ...composer, navigation });
  setMessages(SAVED, () => [{ ...message, waiting: true }]);
  stop();
  expect(navigation.getState().chatInput).toBe('');
});

test('reports that a file was changed after it was picked, instead of a network error', async () => {
  const page = await openComposer();
  await openChat(page, SAVED);
  service.faults.add({ path: '/storage/*', method: 'POST', offline: true });
  const changed = pdf('报价.pdf');
  changed.slice = () => new Blob();
  drop(changed);
  await waitFor(() => expect(notices()).toEqual([expect.stringMatching(/^「报价.pdf」选好后又有改动/)]));
});

test('sends uploaded files; a failed upload stays, is named and can be retried', async () => {
  const page = await openComposer();
  await openChat(page, SAVED);
  service.faults.add({ path: '/storage/*', method: 'POST', status: 500, times: 1 });
  drop(pdf('坏.pdf'), pdf('好.pdf'), ...['包.zip', '旧.rar'].map((name) => new File(['PK'], name)));
  await waitFor(() => expect(screen.getByText('上传失败')).toBeTruthy());
  await uploaded('好.pdf');
  expect(notices()).toEqual(['不支持的文件格式 包.zip、旧.rar', '网络异常，附件上传失败，请重试。 坏.pdf']);
  await openChat(page, 101);
  expect(screen.queryByText('好.pdf')).toBeNull();
  await openChat(page, SAVED);

  act(() => setReferencedFiles([REPORT]));
  const text = question();
  submit(page, text);
  await waitFor(() => expect(service.sent(`POST /chats/${SAVED}/messages`)).toHaveLength(1));
  const [sent] = service.sent(`POST /chats/${SAVED}/messages`) as { files: object[] }[];
  expect(sent?.files).toEqual([
    {
      key: expect.stringMatching(/^chat-image\/u-complete\/105\/chat-file-\d+-1-[a-z\d]{8}\.pdf$/) as string,
      mime_type: 'application/pdf',
      origin_file_name: '好.pdf',
      size_bytes: 4,
    },
    REPORT,
  ]);
  const list = screen.getByRole('list', { name: '附件' });
  expect(within(list).getAllByRole('listitem')).toHaveLength(1);
  await userEvent.click(screen.getByText('上传失败'));
  await waitFor(() =>
    expect(page.composer.attachments.getState().attachments).toMatchObject([
      { displayName: '坏.pdf', uploadStatus: 'success' },
    ]),
  );
  // Attachments are restored for the same user, so they would appear in the next test.
  act(() => page.composer.attachments.getState().removeAt(0));
});

const enter = (more = {}) => fireEvent.keyDown(box(), { key: 'Enter', keyCode: 13, ...more });
test('sends on Enter, but not with Shift, while composing, without text or during uploads', async () => {
  const page = await openComposer();
  await openChat(page, SAVED);
  const sends = () => service.sent(`POST /chats/${SAVED}/messages`).length;
  act(() => page.composer.setText(question()));
  enter({ shiftKey: true });
  enter({ keyCode: 229 });
  act(() => page.composer.setText('  '));
  enter();
  expect(await page.composer.sendComposerMessage('  ')).toBe(false);
  const arriving = { localUri: 'a', uploadStatus: 'uploading', displayName: 'a.pdf', kind: 'file' };
  act(() => {
    page.composer.setText(question());
    page.composer.attachments.setState({ attachments: [arriving as ComposerAttachment] });
  });
  enter();
  expect(await page.composer.sendComposerMessage(page.composer.text())).toBe(false);
  expect(sends()).toBe(0);
  act(() => page.composer.attachments.setState({ attachments: [] }));
  act(() => page.composer.setText(question()));
  enter();
  await waitFor(() => expect(sends()).toBe(1));
});

test('renders no message while typing', async () => {
  const page = await openComposer({}, { withRows: true });
  await openChat(page, SAVED);
  const before = page.rowRenders();
  expect(before).toBeGreaterThan(0);
  await userEvent.type(box(), '帮我找德国的灯具进口商');
  expect(box().value).toBe('帮我找德国的灯具进口商');
  // On a busy machine, data that arrives late can render them once.
  expect(page.rowRenders() - before).toBeLessThan(2);
});

test('shows an error when stopping fails, and the answer continues', async () => {
  const page = await openComposer();
  await openChat(page, SAVED);
  service.hold('POST /chats/:id/messages');
  service.faults.add({ path: '/chats/:id/stop', method: 'POST', offline: true });
  submit(page, question());
  await userEvent.click(screen.getByRole('button', { name: '停止' }));
  await waitFor(() => expect(notices()).toEqual(['停止失败，请重试']));
  expect(screen.getByRole('button', { name: '停止' })).toBeTruthy();
});

test('does not stop an answer by the second click of a double click on send', async () => {
  const page = await openComposer();
  await openChat(page, SAVED);
  const release = service.hold('POST /chats/:id/messages');
  act(() => page.composer.setText(question()));
  await userEvent.click(screen.getByRole('button', { name: '发送' }));
  fireEvent.click(screen.getByRole('button', { name: '停止' }), { detail: 2 });
  expect(service.sent(`POST /chats/${SAVED}/stop`)).toEqual([]);
  fireEvent.click(screen.getByRole('button', { name: '停止' }), { detail: 1 });
  await waitFor(() => expect(service.sent(`POST /chats/${SAVED}/stop`)).toHaveLength(1));
  release();
  await waitFor(() => expect(page.composer.isBusy(SAVED)).toBe(false));
});

test('does not send the draft when the user clicks stop just after the answer ended', async () => {
  const page = await openComposer();
  await openChat(page, SAVED);
  service.hold('POST /chats/:id/messages');
  submit(page, question());
  await screen.findByRole('button', { name: '停止' });
  await userEvent.type(box(), '再找');
  const now = performance.now();
  const clock = vi.spyOn(performance, 'now').mockReturnValue(now);
  act(() => page.stores.chat.getState().stopSSEStream(SAVED));
  const send = screen.getByRole('button', { name: '发送' });
  await userEvent.click(send);
  expect(page.composer.text()).toBe('再找');
  clock.mockReturnValue(now + 1000);
  await userEvent.click(send);
  expect(page.composer.text()).toBe('');
  clock.mockRestore();
});

test('keeps a typed company name after a quick action', async () => {
  const page = await openComposer();
  await userEvent.type(box(), 'Muster GmbH');
  await userEvent.click(screen.getByRole('button', { name: '客户背调' }));
  expect(page.composer.text()).toBe('从多个维度对以下公司进行全面的背景调查：Muster GmbH');
  await userEvent.click(screen.getByRole('button', { name: /客户挖掘/ }));
  expect(page.composer.text()).toBe('帮我挖掘潜在客户，行业和地区信息如下：Muster GmbH');
});

test('replaces a prompt that was filled in, but not a question that was restored', async () => {
  const page = await openComposer();
  for (const [isQuestion, text] of [[false, ''] as const, [true, 'Muster GmbH'] as const]) {
    setLastPrompt(null, { text: 'Muster GmbH', isQuestion });
    act(() => page.composer.setText('Muster GmbH'));
    fireEvent.click(screen.getByRole('button', { name: '客户背调' }));
    expect(page.composer.text()).toBe(`从多个维度对以下公司进行全面的背景调查：${text}`);
  }
});

test.each(['/', '、'])('"%s" opens the library, and picked files are sent with the message', async (key) => {
  const page = await openComposer();
  await userEvent.type(box(), key);
  const search = await screen.findByRole('textbox', { name: '搜索要引用的文件' });
  await waitFor(() => expect(screen.getAllByRole('option').length).toBeGreaterThan(1));
  await userEvent.type(search, '{Enter}');
  expect(page.composer.text()).toBe('');
  await userEvent.keyboard('{Escape}');
  expect(within(screen.getByRole('list', { name: '引用文件区' })).getAllByRole('listitem')).toHaveLength(1);
});

test('after the library was opened with "+" and closed, Enter sends', async () => {
  const page = await openComposer();
  await openChat(page, SAVED);
  const text = question();
  act(() => page.composer.setText(text));
  await userEvent.click(screen.getByRole('button', { name: '添加文件' }));
  await userEvent.click(await screen.findByRole('menuitem', { name: /^引用文件/ }));
  await screen.findByRole('textbox', { name: '搜索要引用的文件' });
  await userEvent.keyboard('{Escape}');
  await userEvent.keyboard('{Enter}');
  await waitFor(() => expect(messageTexts()).toContain(text));
});

test('a question of the assistant leaves the focus in the field in which the user types', async () => {
  const page = await openComposer();
  await openChat(page, SAVED);
  const sidebar = document.body.appendChild(document.createElement('nav'));
  sidebar.innerHTML = '<input aria-label="搜索">';
  const search = screen.getByRole('textbox', { name: '搜索' });
  search.focus();
  const asking = { id: 9999, type: 'SYSTEM', message: '', interrupts: [{ message: '继续吗？' }] } as const;
  act(() =>
    page.stores.chat
      .getState()
      .setMessages(SAVED, (messages) => [...messages, { ...asking, interrupts: [...asking.interrupts] }]),
  );
  await screen.findByText('继续吗？');
  await act(() => new Promise(requestAnimationFrame));
  expect(document.activeElement).toBe(search);
  sidebar.remove();
});

test('Enter picks from the new search results, not from the previous ones', async () => {
  await openComposer();
  await userEvent.type(box(), '/');
  const search = await screen.findByRole('textbox', { name: '搜索要引用的文件' });
  await waitFor(() => expect(screen.getAllByRole('option').length).toBeGreaterThan(1));
  await userEvent.type(search, '经销商{Enter}');
  await waitFor(() => expect(getReferencedFiles()).toHaveLength(1));
  expect(getReferencedFiles()[0]?.origin_file_name).toBe('经销商价格.pdf');
});

test('a search that is closed before its results arrive adds no file', async () => {
  await openComposer();
  await userEvent.type(box(), '/');
  const search = await screen.findByRole('textbox', { name: '搜索要引用的文件' });
  await waitFor(() => expect(screen.getAllByRole('option').length).toBeGreaterThan(1));
  await userEvent.type(search, '经销商{Enter}{Escape}');
  await waitFor(() => expect(search.isConnected).toBe(false));
  expect(getReferencedFiles()).toEqual([]);
});

test('Enter does nothing when the search has no match', async () => {
  await openComposer();
  act(() => setReferencedFiles([REPORT]));
  await userEvent.type(box(), '/');
  await userEvent.type(await screen.findByRole('textbox', { name: '搜索要引用的文件' }), '没有这个文件');
  await waitFor(() => expect(screen.getAllByRole('option')).toHaveLength(1));
  await userEvent.keyboard('{Enter}');
  await new Promise((done) => setTimeout(done, 300));
  expect(getReferencedFiles()).toEqual([REPORT]);
});

test('does not send a message with more than five references, but with five of them and five files', async () => {
  const page = await openComposer();
  await openChat(page, SAVED);
  const files = Array.from({ length: 6 }, (_, file_id) => ({ ...REPORT, file_id }));
  act(() => setReferencedFiles(files));
  const text = question();
  act(() => page.composer.setText(text));
  expect(await page.composer.sendComposerMessage(text)).toBe(false);
  expect([page.composer.text(), getReferencedFiles()]).toEqual([text, files]);
  expect(notices()).toEqual(['单条消息最多引用 5 个文件']);
  act(() => setReferencedFiles(files.slice(1)));
  drop(...['一', '二', '三', '四', '五'].map((name) => pdf(`${name}.pdf`)));
  await uploaded('五.pdf');
  const { attachments } = page.composer.attachments.getState();
  act(() => page.composer.attachments.setState({ attachments: [...attachments, attachments[0]!] }));
  expect(await page.composer.sendComposerMessage(text)).toBe(false);
  expect(notices().at(-1)).toBe('最多只能选择5个附件');
  act(() => page.composer.attachments.setState({ attachments }));
  expect(await act(() => page.composer.sendComposerMessage(text))).toBe(true);
});

test('adds files transferred from the library to those already referenced', async () => {
  const page = await openComposer();
  await openChat(page, SAVED);
  const target = { kind: 'existing', chatId: String(SAVED), name: '' } as const;
  const offer = { ...REPORT, file_id: 2, origin_file_name: '报价.pdf' };
  act(() => {
    setReferencedFiles([REPORT]);
    setPendingFileReferences({ target, files: [offer], createdAt: '' });
  });
  await openChat(page, SAVED);
  expect(getReferencedFiles()).toEqual([offer, REPORT]);
});

test("sends another screen's request once, in its own chat, or leaves it in the box", async () => {
  const page = await openComposer();
  const { applyComposerExtras } = page.stores.chat.getState();
  const prompt = question();
  const extras = { autoSend: true, prompt, expectedConversationId: String(SAVED) };
  act(() => applyComposerExtras(extras));
  expect(service.sent('POST /chats')).toEqual([]);
  await openChat(page, SAVED);
  act(() => applyComposerExtras(extras));
  await waitFor(() => expect(messageTexts().filter((row) => row === prompt)).toHaveLength(1));

  service.faults.add({ path: '/storage/*', method: 'POST', status: 500, times: 1 });
  const picture = new File(['x'], 'a.png', { type: 'image/png' });
  act(() => applyComposerExtras({ autoSend: true, prompt: '看图', presetImages: [picture] }));
  await waitFor(() => expect(box().value).toBe('看图'));
  await waitFor(() => expect(service.sent(`POST /chats/${SAVED}/messages`)).toHaveLength(1));
});

test("sends a company's request without the composer's own attachments", async () => {
  const page = await openComposer();
  const { applyComposerExtras, setComposerQuotes } = page.stores.chat.getState();
  const about = (id: number) => [{ ...QUOTE, id }];
  act(() => {
    setComposerQuotes([QUOTE]);
    setReferencedFiles([REPORT]);
    page.composer.setText('写了一半');
  });
  const prompt = question('挖掘该公司的联系人');
  const ask = (id: number) => applyComposerExtras({ autoSend: true, prompt, promptQuotes: about(id) });
  const sent = () =>
    service.sent(`POST /chats/${page.stores.navigation.getState().selectedConversationId}/messages`);
  act(() => ask(4));
  await waitFor(() => expect(sent()).toHaveLength(1));
  expect(page.stores.chat.getState().composerQuotes).toEqual([]);
  expect(box().value).toBe('');
  // The same prompt for another company is a new request.
  act(() => ask(5));
  await waitFor(() => expect(sent()).toHaveLength(2));
  expect(sent()).toMatchObject([4, 5].map((id) => ({ message: prompt, files: [], quotes: about(id) })));
  // A request without companies does not send them either.
  act(() => {
    setComposerQuotes([QUOTE]);
    emitCrossPlatformEvent('sendPrebuildPrompt', { prompt: '帮我获取更多客户' });
  });
  await waitFor(() => expect(sent()).toHaveLength(3));
  expect(sent()[2]).toMatchObject({ files: [], quotes: [] });
  expect(page.stores.chat.getState().composerQuotes).toEqual([QUOTE]);

  act(() => void page.stores.navigation.getState().refreshConversations());
  await waitFor(() => expect(box().value).toBe('写了一半'));
  expect(page.stores.chat.getState().composerQuotes).toEqual([QUOTE]);
  expect(getReferencedFiles()).toEqual([REPORT]);
});

test("another screen's request that must wait stays in the box with its companies, and leaves it when it is sent", async () => {
  const page = await openComposer();
  const { navigation, chat } = page.stores;
  const answer = holdPosts('/web/chats');
  submit(page, question());
  const prompt = question('背调');
  const send = () => act(() => page.composer.sendComposerMessage(prompt, { promptQuotes: [QUOTE] }));
  expect(await send()).toBe(false);
  expect([page.composer.text(), chat.getState().composerQuotes]).toEqual([prompt, [QUOTE]]);
  answer();
  await waitFor(() => expect(page.composer.getState().isCreating).toBe(false));
  await waitFor(() => expect(page.composer.isBusy(navigation.getState().selectedConversationId)).toBe(false));
  expect(await send()).toBe(true);
  expect([page.composer.text(), chat.getState().composerQuotes]).toEqual(['', []]);
});

test('keeps the text of guests and expired members and shows the next step; sends after a renewal on another device', async () => {
  localStorage.clear();
  const guest = await openComposer();
  // Guests see the login dialog at the start.
  await userEvent.click(await screen.findByRole('button', { name: '关闭' }));
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  await userEvent.type(box(), '帮我找客户{Enter}');
  expect(await screen.findByRole('dialog', { name: '登录' })).toBeTruthy();
  expect(guest.composer.text()).toBe('帮我找客户');
  cleanup();

  act(() => setReferencedFiles([REPORT]));
  window.dispatchEvent(new Event('UzoLogout'));
  service.signIn('expired');
  const onRenew = vi.fn();
  const member = await openComposer();
  expect(screen.queryByText('报告.md')).toBeNull();
  act(() => member.composer.setText('帮我找客户'));
  expect(await member.composer.sendComposerMessage('帮我找客户', { onRenew })).toBe(false);
  expect(notices()).toEqual(['您的会员已过期，请充值']);
  expect(onRenew).toHaveBeenCalledOnce();
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-07-01') });
  expect(await member.composer.sendComposerMessage('帮我找客户', { onRenew })).toBe(false);
  vi.useRealTimers();
  expect(await screen.findByRole('dialog', { name: '获客任务体验邀请' })).toBeTruthy();
  expect(member.composer.text()).toBe('帮我找客户');
  expect(service.sent('POST /chats')).toEqual([]);

  grantMembership(service.world, 'u-expired', packageOf('basic_monthly')!);
  const presses = [
    member.composer.sendComposerMessage('帮我找客户'),
    member.composer.sendComposerMessage('帮我找客户'),
  ];
  expect(await act(() => Promise.all(presses))).toEqual([true, false]);
  expect(service.sent('POST /chats')).toHaveLength(1);

  // What the user changes meanwhile is not sent, and keeps its companies.
  const { credit, chat } = member.stores;
  act(() => {
    credit.setState(({ account }) => ({ account: { ...account!, member_expired: true } }));
    member.composer.setText('旧的问题');
  });
  const outdated = member.composer.sendComposerMessage('旧的问题', { promptQuotes: [QUOTE] });
  act(() => member.composer.setText('新的问题'));
  expect(await act(() => outdated)).toBe(false);
  expect([member.composer.text(), chat.getState().composerQuotes]).toEqual(['新的问题', [QUOTE]]);

  act(() => credit.setState(({ account }) => ({ account: { ...account!, member_expired: true } })));
  const withCompany = member.composer.sendComposerMessage('新的问题', { promptQuotes: [QUOTE] });
  act(() => chat.getState().setComposerQuotes([]));
  expect(await act(() => withCompany)).toBe(false);
});

const paste = (name: string, ...types: string[]) =>
  fireEvent.paste(box(), { clipboardData: { files: [new File(['x'], name, { type: 'image/png' })], types } });

test('the file dialog opens with the press, even if the upload code has yet to load', async () => {
  await openComposer();
  await userEvent.click(screen.getByRole('button', { name: '添加文件' }));
  fireEvent.click(await screen.findByRole('menuitem', { name: /^上传文件/ }));
  // Not awaited: browsers refuse a dialog that comes long after the press.
  const input = document.querySelector<HTMLInputElement>('input[type=file]')!;
  await userEvent.upload(input, pdf('报价.pdf'));
  await uploaded('报价.pdf');
});

test('a question waits for pictures from the album while the upload code loads', async () => {
  const { attachments } = (await openComposer()).composer;
  const waits: boolean[] = [];
  attachments.subscribe(({ isAddingFiles }) => waits.push(isAddingFiles));
  void attachments.getState().handleSelectImage('gallery');
  const picture = new File(['x'], '产品.png', { type: 'image/png' });
  await userEvent.upload(document.querySelector<HTMLInputElement>('input[type=file]')!, picture);
  await waitFor(() => expect(attachments.getState().attachments).toHaveLength(1));
  expect(waits[0]).toBe(true);
});

test('attaches pasted files, but pastes spreadsheet cells as text', async () => {
  const page = await openComposer();
  expect(paste('表格.png', 'text/plain', 'text/html', 'Files')).toBe(true);
  // macOS adds the name of a copied file, browsers add the HTML of a copied image.
  paste('报价.png', 'text/plain', 'Files');
  paste('产品.png', 'text/html', 'Files');
  const names = () => page.composer.attachments.getState().attachments.map(({ displayName }) => displayName);
  await waitFor(() => expect(names()).toEqual(['报价.png', '产品.png']));
});
