import { fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { loadedData } from '@/core/reading';
import { findNeighbour, recordPosition } from '@/design/overlay/neighbour';
import { ClientStores } from '@/testing/client-stores';
import { mailboxesOf } from '../../../../service/outreach/mailboxes';
import { testService } from '../../../../service/testing';
import { connectOutreachEmailAccount } from '../calls/accounts';
import { withAddress, createEmptyForm, checkConnectForm, toConnectRequest } from './connect-form';
import { ImapAccountsSection } from './ImapAccountsSection';
import { HOSTED_MAILBOX_PRESETS } from './mailbox-presets';
import { toEmailAccountRow } from './mailbox-row';
import { OutreachAccountSelect } from './OutreachAccountSelect';
import { toMailboxOption } from './account-options';
import { useSendingAccounts } from './use-sending-accounts';

const service = testService({ as: 'complete' });

it.each([
  [' Lin@VIP.QQ.com ', 'imap.qq.com', 'smtp.qq.com'],
  ['a@b@foxmail.com', 'imap.qq.com', 'smtp.qq.com'],
  ['lin@mail.yahoo.co.uk', 'imap.mail.yahoo.com', 'smtp.mail.yahoo.com'],
  ['lin@notqq.com', 'typed', 'typed'],
  ['lin@com', 'typed', 'typed'],
  ['lin@', 'typed', 'typed'],
])('the address %o fills in %s and %s', (address, imapHost, smtpHost) => {
  const typed = { ...createEmptyForm(), imapHost: 'typed', smtpHost: 'typed' };
  expect(withAddress(typed, address)).toMatchObject({ emailAddress: address, imapHost, smtpHost });
});

it('editing the address keeps servers that the user has changed', () => {
  const changed = { ...withAddress(createEmptyForm(), 'li@163.com'), smtpHost: 'smtp.acme.com' };
  expect(withAddress(changed, 'lin@163.com').smtpHost).toBe('smtp.acme.com');
});

it('each domain belongs to one mail service', () => {
  const domains = HOSTED_MAILBOX_PRESETS.flatMap((preset) => preset.domains);
  expect(new Set(domains).size).toBe(domains.length);
});

it.each([
  [{}, null],
  // Only the mail service knows which codes are valid.
  [{ authCode: ' ' }, null],
  [{ smtpHost: ' ' }, '请填写完整的 IMAP 与 SMTP 信息'],
  [{ imapPort: '993.5' }, '请输入正确的 IMAP 端口'],
  [{ smtpPort: '-1' }, '请输入正确的 SMTP 端口'],
])('validates a form with %o: %o', (change, message) => {
  const form = { ...withAddress(createEmptyForm(), 'lin@163.com'), authCode: 'code', ...change };
  expect(checkConnectForm(form)).toBe(message);
});

it.each([
  [
    { id: 1, status: 'ok', imap_host: 'imap.x', smtp_host: 'smtp.x', smtp_port: 465 },
    '账号 #1',
    '已连接',
    'IMAP imap.x · SMTP smtp.x:465',
  ],
  [{ id: 2, imap_user: 'lin', status: 'NEW' }, 'lin', 'NEW', undefined],
])('formats the mailbox %o as %s', (account, title, status, meta) => {
  expect(toEmailAccountRow(account)).toMatchObject({ title, status, meta });
});

/** The select of a form that is open at the same time as the settings. */
function MailboxSelect() {
  const [value, setValue] = useState<number | null>(null);
  const { mailboxes } = useSendingAccounts();
  return (
    <OutreachAccountSelect
      value={value}
      onChange={setValue}
      options={(loadedData(mailboxes) ?? []).map(toMailboxOption)}
      placeholder="选择邮箱"
    />
  );
}

const findRow = async () =>
  within((await screen.findByRole('button', { name: '断开 new@163.com' })).closest('li')!);
const findOption = () => screen.findByRole('option', { name: /new@163.com/ });

it('connects and verifies a mailbox, offers it in an open form, and disconnects it', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true });
  const user = userEvent.setup({ advanceTimers: vi.advanceTimersByTime });
  render(
    <>
      <ImapAccountsSection />
      <MailboxSelect />
    </>,
    { wrapper: ClientStores },
  );
  await screen.findByText('lin@lanche.example');
  await user.click(screen.getByRole('button', { name: '添加邮箱' }));
  const dialog = within(screen.getByRole('dialog'));
  await user.type(dialog.getByRole('textbox', { name: '邮箱地址' }), 'new@163.com');
  const code = dialog.getByPlaceholderText('邮箱后台生成的授权码');
  await user.click(dialog.getByRole('button', { name: '连接' }));
  expect(dialog.getByRole('alert').textContent).toBe('请填写完整的 IMAP 与 SMTP 信息');
  await user.type(code, 'wrong');
  expect(dialog.queryByRole('alert')).toBeNull();
  await user.click(dialog.getByRole('button', { name: '连接' }));
  expect((await dialog.findByRole('alert')).textContent).toBe('IMAP 登录失败：授权码不正确');

  const taken = { error: '该邮箱已经连接' };
  service.faults.add({ path: '/email-imap/accounts/connect', status: 409, body: taken, times: 1 });
  await user.click(dialog.getByRole('button', { name: '连接' }));
  await waitFor(() => expect(dialog.getByRole('alert').textContent).toBe(taken.error));

  await user.clear(code);
  await user.type(code, 'correct');
  // The first reload of the list fails.
  service.faults.add({ path: '/email-imap/accounts', method: 'GET', status: 500, times: 1 });
  await user.click(dialog.getByRole('button', { name: '连接' }));
  await vi.advanceTimersByTimeAsync(1000);
  expect((await findRow()).getByText('验证中')).toBeTruthy();

  await user.click(screen.getByRole('combobox'));
  expect((await findOption()).getAttribute('aria-disabled')).toBe('true');
  service.clock.advance(10_000);
  await vi.advanceTimersByTimeAsync(5000);
  await (await findRow()).findByText('已连接');
  await waitFor(async () => expect((await findOption()).getAttribute('aria-disabled')).not.toBe('true'));
  await user.click(await findOption());
  expect(screen.getByRole('combobox', { name: 'new@163.com' }).textContent).toContain('已连接');

  await user.click((await findRow()).getByRole('button', { name: '断开 new@163.com' }));
  await waitFor(() =>
    expect(screen.getByRole('combobox', { name: 'new@163.com' }).textContent).not.toContain('已连接'),
  );
  expect(screen.queryByRole('button', { name: '断开 new@163.com' })).toBeNull();

  // The second click of a double click must not disconnect the mailbox that has moved up.
  const next = screen.getByRole<HTMLButtonElement>('button', { name: '断开 lin@lanche.example' });
  fireEvent.click(next, { detail: 2 });
  expect(next.disabled).toBe(false);
});

it.each([0, 7000])(
  'a form offers a mailbox once it is verified, with the settings closed and responses taking %i ms',
  async (slow) => {
    vi.useFakeTimers({ shouldAdvanceTime: true });
    const user = userEvent.setup({ advanceTimers: vi.advanceTimersByTime });
    render(<MailboxSelect />, { wrapper: ClientStores });
    await user.click(screen.getByRole('combobox'));
    const waiting = await screen.findByRole('option', { name: /export@lanche.example/ });
    expect(waiting.getAttribute('aria-disabled')).toBe('true');
    service.clock.advance(10_000);
    service.faults.add({ path: '/email-imap/accounts', method: 'GET', slow });
    await vi.advanceTimersByTimeAsync(5000 + 2 * slow);
    await waitFor(() => expect(waiting.getAttribute('aria-disabled')).not.toBe('true'));
  },
);

it.each([
  { given: 'never arrived', fault: { offline: true }, isConnected: false },
  { given: 'was carried out', fault: { cutAfter: 0 }, isConnected: true },
])('reconnecting a mailbox when the request $given', async ({ fault, isConnected }) => {
  service.faults.add({ path: '/email-imap/accounts/connect', times: 1, ...fault });
  // The authorisation of this mailbox has expired.
  const form = { ...withAddress(createEmptyForm(), 'sales@lance.example'), authCode: 'new' };
  const servers = { imapHost: 'imap.lance.example', smtpHost: 'smtp.lance.example' };
  const response = await connectOutreachEmailAccount(toConnectRequest({ ...form, ...servers }));
  expect(response.error === undefined).toBe(isConnected);
});

it.each([
  ['settings', ImapAccountsSection, () => screen.queryAllByText('已连接')],
  ['a form', MailboxSelect, () => document.querySelectorAll('[role=option]:not([aria-disabled=true])')],
])(
  'returning to %s shows a mailbox that was reauthorised on another device',
  async (_, Screen, connected) => {
    const [, waiting, lost] = mailboxesOf(service.world, 'u-complete');
    // No mailbox is pending, since those are polled.
    waiting!.status = 'OK';
    render(<Screen />, { wrapper: ClientStores });
    if (Screen === MailboxSelect) fireEvent.click(screen.getByRole('combobox'));
    await waitFor(() => expect(connected()).toHaveLength(2));
    lost!.status = 'OK';
    vi.setSystemTime(Date.now() + 60_000);
    fireEvent.focus(window);
    await waitFor(() => expect(connected()).toHaveLength(3));
  },
);

it('the focus of a button that disappears below the select moves to the select, not to its ×', () => {
  const lin = toMailboxOption({ id: 1, status: 'ok', imap_user: 'lin' });
  const select = (
    <OutreachAccountSelect key="select" value={1} onChange={vi.fn()} options={[lin]} placeholder="选择邮箱" />
  );
  const { rerender } = render([select, <i key="gone" />]);
  const position = recordPosition(document.querySelector('i')!);
  rerender([select]);
  expect(findNeighbour(position)).toBe(screen.getByRole('combobox'));
});

it.each([
  [7, '已绑定账号'],
  [null, '—'],
])("a colleague's read-only assistant with the account %o shows %s", (value, text) => {
  // The user's own list does not contain the colleague's account.
  const own = [toMailboxOption({ id: 1, status: 'ok', imap_user: 'lin' })];
  render(
    <OutreachAccountSelect value={value} onChange={vi.fn()} options={own} placeholder="选择邮箱" readOnly />,
  );
  expect(screen.getByText(text)).toBeTruthy();
});
