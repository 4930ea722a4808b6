/*
 * Tests the mailbox against a simulated service, with faults, delays and a clock that the tests
 * control. One group drives the store through its actions and checks the loaded mails and the
 * progress; the other renders the page and works it like a user. Faults limited by `times` are
 * used up by matching requests, so the order in which they are added decides which request fails
 * or waits. Much of the effort goes into lists that change between two requests, where a mail
 * could be skipped, doubled or marked unread again.
 */
import { render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, it, vi } from 'vitest';
import { Toast } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { press, pressText } from '@/testing/user';
import { HOUR } from '../../../service/core/clock';
import { mails as mailRecords } from '../../../service/mailbox/seed';
import { testService } from '../../../service/testing';
import { createEmailAccount, deleteEmailAccount, getEmailMessageDetailNew } from './api';
import EmailPage from './EmailPage';
import { createMailActions } from './mail-actions';
import { createEmailStore } from './mail-store';
import type { EmailMessage } from './types';

const service = testService({ as: 'complete' });
// The tests have no layout, so the list gets a height.
beforeEach(() => void vi.spyOn(Element.prototype, 'clientHeight', 'get').mockReturnValue(600));

/**
 * Each call creates a store of its own, so a second call within a test acts like a restart on the
 * same device. `mails` and `progress` are functions because the state is replaced with each
 * change.
 */
function openMails() {
  const store = createEmailStore();
  const actions = createMailActions(store);
  const mails = () => store.getState().emailList['1-INBOX'] ?? [];
  return { store, actions, mails, progress: actions.progress.getState };
}
/** Replies to the assistants' mails have separate numbers. */
function gapsIn(mails: readonly EmailMessage[]): number {
  const uids = mails.map(({ uid }) => Number(uid)).filter((uid) => uid < 1000);
  // Counts the numbers absent between the lowest and the highest uid: 49, 48 and 46 give 49 - 46 +
  // 1 - 3 = 1.
  return Math.max(...uids) - Math.min(...uids) + 1 - uids.length;
}
const isInInbox = (mail: { account_id: number; folder: string }) =>
  mail.account_id === 1 && mail.folder === 'INBOX';
/**
 * Matches the requests for pages of mails; the tests spread it into their faults.
 */
const INBOX = { path: '/email/messages', method: 'GET' };

it('keeps a long folder when a mail is read, and retries a failed page', async () => {
  const { actions, mails, progress } = openMails();
  await actions.loadMailbox();
  vi.spyOn(console, 'error').mockReturnValue();
  service.faults.add({ ...INBOX, status: 500, times: 1 });
  await actions.loadNextPage();
  // The failed page leaves the first 15 mails in place and does not count as the end of the
  // folder, so the next call can try again.
  expect([mails().length, progress()]).toEqual([15, { busy: null, failed: 'next', ended: false }]);
  while (!progress().ended) await actions.loadNextPage();
  const known = mails().length;
  expect(known).toBeGreaterThan(45);
  // The last unread mail lies as deep in the list as possible, where starting again with the first
  // page could drop it.
  const place = mails().findLastIndex(({ is_seen }) => !is_seen);
  service.faults.add({ path: '/email/messages/:id/read', method: 'POST', status: 500, times: 1 });
  await actions.openMail(mails()[place]!);
  // The service refused to mark the mail, so it must not look read. The fault is then used up and
  // the second attempt succeeds.
  expect(mails()[place]?.is_seen).toBe(false);
  await actions.openMail(mails()[place]!);
  expect(mails()).toHaveLength(known);
  expect(mails()[place]?.is_seen).toBe(true);

  service.clock.advance(2 * HOUR);
  await actions.refresh();
  expect(
    mails()
      .map(({ uid }) => uid)
      .slice(0, 2),
  ).toEqual([49, 48]);
  // More than a page of new mails must leave no gap.
  service.clock.advance(30 * HOUR);
  await actions.refresh();
  // The list is scrolled to the top, so the refresh has started it again with one page. These
  // calls load older mails below it, and the seams between the pages must close.
  for (let page = 0; page < 3; page += 1) await actions.loadNextPage();
  expect(gapsIn(mails())).toBe(0);
});

it('keeps older mails loaded when many new ones arrive', async () => {
  const { actions, mails, progress } = openMails();
  await actions.loadMailbox();
  await actions.loadNextPage();
  const known = mails();
  // Any value but 0 makes `loadNew` go on page by page instead of starting the list again.
  actions.listScroll.top = 1500;
  service.clock.advance(40 * HOUR);
  // The first page of new mails arrives and the second fails. The first must then be taken out
  // again, as it would hide the gap, which leaves exactly the mails known before.
  service.faults.add({ ...INBOX, slow: 1, times: 1 });
  service.faults.add({ ...INBOX, status: 500, times: 1 });
  vi.spyOn(console, 'error').mockReturnValue();
  await actions.refresh();
  expect([mails(), progress().failed]).toEqual([known, 'refresh']);

  service.faults.add({ ...INBOX, slow: 1, times: 1 });
  // The long delay of the second page keeps the refresh running while the calls below are made.
  service.faults.add({ ...INBOX, slow: 300, times: 1 });
  const automatic = actions.refresh({ isManual: false });
  await waitFor(() => expect(mails().length).toBeGreaterThan(known.length));
  // The manual refresh joins the running load, and the next page waits for it. Neither may start a
  // competing load that cancels the first one.
  await Promise.all([automatic, actions.refresh(), actions.loadNextPage()]);
  expect(progress()).toMatchObject({ busy: null, failed: null });
  expect(mails().length).toBeGreaterThan(known.length + 40);
  expect(gapsIn(mails())).toBe(0);
});

// Three overlapping pages give 43 mails (15 + 14 + 14), which each case then alters. With 43
// invented mails added, the offset goes back from 85 over 71, 57 and 43 to 29, where known mails
// appear. Without the first 14, the page at offset 28 holds only known mails, so the next attempt
// is at 42. With just the last 3 left, offsets 2 and 0 show none of them, and `loadNew` takes
// over.
it.each([
  [
    'were deleted on another device',
    (known: EmailMessage[]) => [...known, ...known.map((mail) => ({ ...mail, uid: `gone ${mail.uid}` }))],
  ],
  ['have arrived', (known: EmailMessage[]) => known.slice(14)],
  ['have arrived, more than a page', (known: EmailMessage[]) => known.slice(40)],
])('skips no mail while scrolling after others %s', async (_, change) => {
  // Loaded to the end without disturbance, this list is the measure for the other one.
  const whole = openMails();
  await whole.actions.loadMailbox();
  while (!whole.progress().ended) await whole.actions.loadNextPage();

  const { store, actions, mails, progress } = openMails();
  await actions.loadMailbox();
  await actions.loadNextPage();
  await actions.loadNextPage();
  store.setState({ emailList: { '1-INBOX': change(mails()) } });
  // The limit of 30 ends the test if the folder never reports its end.
  for (let page = 0; page < 30 && !progress().ended; page += 1) await actions.loadNextPage();
  // Scrolling only loads what is older, so the mails cut off at the top come back with this
  // refresh.
  await actions.refresh();
  const uids = new Set(mails().map(({ uid }) => uid));
  expect(whole.mails().filter(({ uid }) => !uids.has(uid))).toEqual([]);
});

it('reports a folder as failed, not as empty, while it is loaded again and when that fails', async () => {
  const { actions, progress } = openMails();
  vi.spyOn(console, 'error').mockReturnValue();
  service.faults.add({ ...INBOX, status: 500 });
  await actions.loadMailbox();
  // Collects each value that `failed` takes on. A set keeps the order of insertion, so even a
  // short return to null would appear in the result.
  const shown = new Set([progress().failed]);
  actions.progress.subscribe(({ failed }) => shown.add(failed));
  await actions.refresh({ isManual: false });
  service.faults.add({ path: '/email-account', method: 'GET', status: 500 });
  // The mailboxes are known from the first load, so this failure must not replace that of the
  // list.
  await actions.loadMailbox();
  expect([...shown]).toEqual(['first', 'refresh']);
});

it('does not say that no mailbox is bound when the mailboxes could not be loaded', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  // A body without data has to count as a failure, not as an empty list of mailboxes. `mend` takes
  // the fault away again.
  const mend = service.faults.add({ path: '/email-account', method: 'GET', body: {} });
  render(<EmailPage />, { wrapper: ClientStores });
  await screen.findByText('邮箱加载失败');
  await press('更多');
  await pressText('管理邮箱');
  expect(screen.queryByText(/^还没有绑定邮箱/)).toBeNull();
  mend();
  await press('重试');
  await screen.findByRole('button', { name: '删除邮箱 old-sales@lanche.example' });
});

it('keeps a mail read that is opened during a refresh', async () => {
  const { actions, mails } = openMails();
  await actions.loadMailbox();
  const [first] = mails();
  // The body is fixed now, while the first mail is unread, and arrives only after the mail has
  // been opened.
  service.faults.add({ ...INBOX, slow: 200, status: 200, body: { data: mails() }, times: 1 });
  const fetched = actions.refresh();
  await actions.openMail(first!);
  await fetched;
  // The store replaces a mail instead of changing it, so `first` still shows the old state.
  expect([first?.is_seen, mails()[0]?.is_seen]).toEqual([false, true]);
});

it('shows all mails that have no uid', async () => {
  const { actions, mails } = openMails();
  // A missing uid and a null uid must not make different mails count as one. The null entry is
  // dropped, and the refresh must not double the rest.
  const data = [
    { id: 1, subject: '报价' },
    { id: 2, uid: null, subject: '样品' },
    null,
    { id: 3, subject: '船期' },
  ];
  service.faults.add({ ...INBOX, body: { data } });
  await actions.loadMailbox();
  await actions.refresh();
  expect(mails().map(({ subject }) => subject)).toEqual(['报价', '样品', '船期']);
});

it('opens the inbox at any position among the folders, and reports errors of its server', async () => {
  const { store, actions, progress } = openMails();
  // INBOX comes second, so choosing the first folder would fail here.
  const data = ['Archive', 'INBOX'].map((name) => ({ name, selectable: true }));
  service.faults.add({ path: '/email/:account/folders', body: { data } });
  // The service reports the error in the body, which must count as a failed load.
  service.faults.add({ ...INBOX, body: { error: '邮箱登录失败' } });
  vi.spyOn(console, 'error').mockReturnValue();
  await actions.loadMailbox();
  expect(store.getState().selectedEmailFolder?.name).toBe('INBOX');
  expect(progress().failed).toBe('first');
});

it('keeps the index of an unreadable attachment, as others are requested by index', async () => {
  // The unreadable entry becomes an empty object. Dropping it would move `b.pdf` from index 1 to 0
  // and request the wrong attachment.
  const data = { attachments: ['?', { filename: 'b.pdf' }] };
  service.faults.add({ path: '/email/messages/:id', body: { data } });
  expect(await getEmailMessageDetailNew(1)).toMatchObject({
    data: { attachments: [{}, { filename: 'b.pdf' }] },
  });
});

it('restores the open folder on return, and the mailbox after a restart', async () => {
  const { store, actions, mails } = openMails();
  await actions.loadMailbox();
  await actions.openMail(mails()[0]!);
  const { emailFolders, emailAccounts } = store.getState();
  await actions.openFolder(emailFolders[1]!);
  await actions.loadMailbox();
  // The second folder stays open, as `loadMailbox` only refreshes when the mailbox and the folder
  // are still there. The mail was closed by `openFolder`.
  expect(store.getState()).toMatchObject({ selectedEmailFolder: emailFolders[1], selectedEmailId: null });
  await actions.openAccount(emailAccounts[1]!);
  // The new store knows nothing of the old one, so the choice can only come from the storage of
  // the device.
  const later = openMails();
  await later.actions.loadMailbox();
  expect(later.store.getState().selectedEmailAccount).toEqual(emailAccounts[1]);
});

it('never shows the folders of a slow mailbox in another one', async () => {
  const { store, actions, progress } = openMails();
  await actions.loadMailbox();
  const [first, empty, locked] = store.getState().emailAccounts;
  vi.spyOn(console, 'error').mockReturnValue();
  // Not awaited, so the next mailbox is opened while the folders of this one are on their way. Its
  // late answer must change neither the folders nor the progress.
  const slow = actions.openAccount(first!);
  await Promise.all([slow, actions.openAccount(empty!)]);
  expect(store.getState()).toMatchObject({
    selectedEmailAccount: empty,
    emailFolders: [],
    selectedEmailFolder: null,
  });
  expect(progress().busy).toBeNull();
  await actions.openAccount(locked!);
  expect(progress()).toMatchObject({ failed: 'folders', reason: '邮箱登录失败，授权码可能已失效' });
});

it('adds a mailbox, reads a mail, downloads its attachment and removes the mailbox', async () => {
  service.signIn('newcomer');
  const user = userEvent.setup();
  // Keeps the download link from being followed and records the link, whose file name is checked
  // below.
  const saved = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue();
  Object.assign(URL, { createObjectURL: () => 'blob:1', revokeObjectURL: () => {} });
  render(<EmailPage />, { wrapper: ClientStores });

  await user.click(await screen.findByRole('button', { name: '绑定邮箱' }));
  await user.click(screen.getByRole('button', { name: '添加邮箱' }));
  const dialog = within(screen.getByRole('dialog'));
  await user.click(dialog.getByRole('combobox'));
  await user.click(await screen.findByRole('option', { name: /163/ }));
  await user.type(dialog.getByPlaceholderText('请输入邮箱地址'), 'new@lanche.example');
  await user.type(dialog.getByPlaceholderText('请输入授权码'), 'wrong{Enter}');
  expect(await screen.findByText(/^添加失败: 授权码不正确/)).toBeTruthy();
  await user.click(screen.getByText('知道了'));
  // The dialog keeps the address after the refusal, so only the code has to be typed again.
  await user.clear(dialog.getByPlaceholderText('请输入授权码'));
  // The refresh afterwards fails, but the mailbox is added.
  service.faults.add({ path: '/email-account', method: 'GET', status: 500, times: 1 });
  vi.spyOn(console, 'error').mockReturnValue();
  await user.type(dialog.getByPlaceholderText('请输入授权码'), 'secret{Enter}');
  expect(await screen.findByText('邮箱已添加')).toBeTruthy();
  await user.click(screen.getByText('知道了'));
  // The authorization code must not end up in the storage of the browser.
  expect(JSON.stringify(localStorage)).not.toContain('secret');

  await user.click(screen.getByRole('button', { name: '返回' }));
  await user.click(await screen.findByRole('button', { name: /^未读，Anna Kowalska/ }));
  expect(await screen.findByText(/Anna <anna@acme.com> wrote:/)).toBeTruthy();
  const showToast = vi.spyOn(Toast, 'show');
  // Only the first download fails; the same button must work again afterwards.
  service.faults.add({ path: '/email/messages/:id/attachment/:index', status: 500, times: 1 });
  await user.click(screen.getByRole('button', { name: /50% off.pdf/ }));
  await waitFor(() =>
    expect(showToast).toHaveBeenLastCalledWith(expect.objectContaining({ text1: '下载失败' })),
  );
  await user.click(screen.getByRole('button', { name: /50% off.pdf/ }));
  // The percent sign in the name would break a decoding step that takes it for an escape sequence.
  await waitFor(() => expect((saved.mock.contexts[0] as HTMLAnchorElement).download).toBe('50% off.pdf'));
  // External pictures would tell the sender that the mail was read.
  await user.click(screen.getByRole('button', { name: /Account Service/ }));
  expect(await screen.findByText('为保护隐私，没有加载外部图片')).toBeTruthy();
  // Pictures attached to the mail are shown.
  await user.click(screen.getByRole('button', { name: /Karin Lindqvist/ }));
  await waitFor(() => {
    // The mail is rendered in a shadow root, which a query on the document does not reach.
    const mail = document.querySelector('.rich-text-viewer')?.shadowRoot;
    expect(mail?.querySelector('img')?.src).toMatch(/^data:image\/png/);
  });

  await user.click(screen.getByRole('button', { name: '更多' }));
  await user.click(await screen.findByText('管理邮箱'));
  await user.click(screen.getByRole('button', { name: '删除邮箱 new@lanche.example' }));
  await user.click(screen.getByText('删除'));
  expect(await screen.findByText('邮箱已删除')).toBeTruthy();
  await user.click(screen.getByText('知道了'));
  await user.click(screen.getByRole('button', { name: '返回' }));
  // The removed mailbox was the open one, so its mails must go as well and the page offers to add
  // a mailbox again.
  expect(screen.getByText('无邮件内容')).toBeTruthy();
  expect(screen.getByRole('button', { name: '绑定邮箱' })).toBeTruthy();
});

it('removes the chosen mailbox and keeps the mails of the open one; keeps it if the service refuses', async () => {
  render(<EmailPage />, { wrapper: ClientStores });
  await screen.findByRole('list', { name: '邮件' });
  await press('更多');
  await pressText('管理邮箱');
  // The refusal must leave the mailbox in the list, where it is deleted a second time below.
  service.faults.add({ path: '/email-account/:id', method: 'DELETE', status: 400, times: 1 });
  await press('删除邮箱 old-sales@lanche.example');
  await press('删除');
  await screen.findByText(/^删除失败/);
  await press('知道了');
  // The list of mailboxes cannot be read again.
  service.faults.add({ path: '/email-account', method: 'GET', status: 500 });
  // With the mailboxes unreadable, the entry can only vanish because `removeAccount` takes it out
  // of the store itself.
  await press('删除邮箱 old-sales@lanche.example');
  await press('删除');
  await screen.findByText('邮箱已删除');
  // One request was refused and one succeeded.
  expect(service.sent('DELETE /email-account/3')).toHaveLength(2);
  expect(screen.queryByText('old-sales@lanche.example')).toBeNull();
  // The list is not loaded again.
  service.faults.add({ ...INBOX, status: 500 });
  await press('知道了');
  await press('返回');
  expect(screen.getByRole('list', { name: '邮件' })).toBeTruthy();
});

it('accepts the next mailbox while the previous one is being added', async () => {
  service.signIn('newcomer');
  const user = userEvent.setup();
  render(<EmailPage />, { wrapper: ClientStores });
  await user.click(await screen.findByRole('button', { name: '绑定邮箱' }));
  await user.click(screen.getByRole('button', { name: '添加邮箱' }));
  await user.click(screen.getByRole('combobox'));
  await user.click(await screen.findByRole('option', { name: /163/ }));
  await user.type(screen.getByPlaceholderText('请输入授权码'), 'secret');
  const address = screen.getByPlaceholderText<HTMLInputElement>('请输入邮箱地址');
  // Holds back the answer until `finishAdding` is called, so the next address can be typed
  // meanwhile.
  const finishAdding = service.hold('POST /email-account');
  await user.type(address, 'new@lanche.example{Enter}');
  await user.clear(address);
  await user.type(address, 'next@');
  finishAdding();
  await waitFor(() => expect(Toast.getState().message?.text1).toBe('邮箱已添加'));
  // Typing goes on where it stopped. The success of the first mailbox must neither clear the field
  // nor take the focus from it.
  await user.keyboard('lanche.example');
  expect(address.value).toBe('next@lanche.example');
});

/**
 * Pretends that the user comes back after some hours. The listeners run within `dispatchEvent`, so
 * only they see the later time. The hours count from the real present, so a second return needs a
 * higher number than the first. The clock of the service does not move with it.
 */
const returnAfter = (hours: number) => {
  const later = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + hours * HOUR);
  window.dispatchEvent(new Event('focus'));
  later.mockRestore();
};

it('on return, shows a mailbox that was added or removed on another device', async () => {
  service.signIn('newcomer');
  render(<EmailPage />, { wrapper: ClientStores });
  await screen.findByRole('button', { name: '绑定邮箱' });
  const account = { email_provider_id: 1, email: 'a@lanche.example', imap_username: 'a', imap_secret: 'x' };
  // Calls the service directly and bypasses the store, as another device would.
  const bound = await createEmailAccount(account);
  if (bound.error !== undefined) throw new Error(bound.error);
  returnAfter(1);
  expect(await screen.findByRole('button', { name: /Anna Kowalska/ })).toBeTruthy();
  await deleteEmailAccount(bound.data.id);
  // One hour later than the return before. The open mailbox is no longer in the list, so the
  // automatic refresh loads the page anew and finds none.
  returnAfter(2);
  expect(await screen.findByRole('button', { name: '绑定邮箱' })).toBeTruthy();
  expect(screen.queryByRole('button', { name: /Anna Kowalska/ })).toBeNull();
});

it('on return, loads new mails', async () => {
  const user = userEvent.setup();
  render(<EmailPage />, { wrapper: ClientStores });
  await screen.findByRole('button', { name: /Anna Kowalska/ });
  expect(screen.queryByText('船期确认 (71)')).toBeNull();
  service.clock.advance(24 * HOUR);
  returnAfter(24);
  expect(await screen.findByText(/\(71\)/)).toBeTruthy();
  // After scrolling, the visible rows stay in place.
  const list = screen.getByRole('list', { name: '邮件' }).parentElement!;
  // Ten rows of 72 pixels. Two new mails, for example, have to move the position to 720 + 2 * 72 =
  // 864.
  list.scrollTop = 720;
  // Asks the service itself, so the expected shift does not depend on what the page shows.
  const countMails = () => service.world.get(mailRecords).filter(isInInbox).length;
  const known = countMails();
  service.clock.advance(2 * HOUR);
  await user.click(screen.getByRole('button', { name: '收取新邮件' }));
  // In working hours, replies to the assistants' mails arrive too.
  await waitFor(() => expect(list.scrollTop).toBe(720 + (countMails() - known) * 72));
  // Without a new mail, the check of the position would pass even if nothing were adjusted.
  expect(countMails()).toBeGreaterThan(known);
});
