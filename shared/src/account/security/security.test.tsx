import { cleanup, render, screen, waitFor, within } from '@testing-library/react';
import { beforeEach, expect, it, test, vi } from 'vitest';
import { pause } from '@/platform/pause';
import { Toast } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { press, user } from '@/testing/user';
import { accounts } from '../../../../service/account/seed';
import { testService } from '../../../../service/testing';
import { ProfileSettingsModal } from '../settings/ProfileSettingsModal';
import { clearDevice } from './clear-device';
import { maskEmail, maskPhone } from './masks';

test.each([
  [maskEmail, 'anna5@x.cn', 'anna5@x.cn'],
  [maskEmail, 'anna66@x.cn', 'ann*66@x.cn'],
  [maskEmail, 'no address', 'no address'],
  [maskPhone, '8613800000001', '138******01'],
  [maskPhone, '+86 12345', '12345'],
  [maskPhone, '', '未绑定'],
])('%o masks "%s" as "%s"', (mask, address, shown) => expect(mask(address)).toBe(shown));

const service = testService({ as: 'complete' });
const type = async (name: string, text: string) => {
  const field = await screen.findByRole('textbox', { name });
  await user.clear(field);
  await user.type(field, text);
};
/** The request arrives, but its response is lost. */
const loseResponseTo = (path: string) => service.faults.add({ path, cutAfter: 0, times: 1 });

const show = () =>
  render(<ProfileSettingsModal open onOpenChange={() => {}} initialTab="security" />, {
    wrapper: ClientStores,
  });

beforeEach(async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  startRouter('/chat');
  show();
  await screen.findByText('138******01');
});

it('changes a phone only after confirming the old one, even if a response is lost', async () => {
  await press(/手机号码/);
  await type('验证码', '000000');
  await press('下一步');
  await screen.findByText('验证码错误或已过期', { selector: '[role=alert]' });
  service.faults.add({ path: '/auth/otp-custom/verify', status: 401, times: 1 });
  await press('下一步');
  await screen.findByText('验证码错误', { selector: '[role=alert]' });
  await type('验证码', '123456');
  await press('下一步');
  await type('新手机号', '13911112221');
  await press('获取验证码');
  await screen.findByRole('button', { name: /^\d+s$/ });
  await type('新手机号', '+86 139-1111-2222');
  screen.getByRole('button', { name: '获取验证码' });
  await type('验证码', '123456');
  loseResponseTo('/auth/bind-account');
  await press('确认绑定');
  await screen.findByText('139******22');
  expect(screen.queryByText('绑定新手机号')).toBeNull();
});

it('ignores an incomplete code in the hidden field, and changes nothing after a rejected code', async () => {
  await press(/账号注销/);
  await type('手机验证码', '123');
  await user.click(screen.getByRole('radio', { name: '邮箱验证' }));
  await press('获取验证码');
  await waitFor(() =>
    expect(service.sent('POST /auth/otp-custom')).toMatchObject([
      { type: 'email', email: expect.anything() },
    ]),
  );
  await type('邮箱验证码', '000000');
  await press('下一步');
  await screen.findByRole('button', { name: '确认注销' });
  await user.keyboard('{Escape}');
  expect(screen.queryByRole('button', { name: '确认注销' })).toBeNull();
  await press('下一步');
  await press('确认注销');
  await waitFor(() => expect(screen.queryByText('确认注销账号？')).toBeNull());
  expect(Toast.getState().message?.text1).toBe('验证码错误或已过期');
  expect(service.sent('DELETE /auth/account')).toEqual([
    { user_id: 'u-complete', type: 'email', email_otp: '000000' },
  ]);
  const dialog = within(screen.getByRole('dialog', { name: '注销账号' }));
  expect(dialog.getByRole<HTMLInputElement>('textbox').value).toBe('000000');
  expect(localStorage.getItem('sw.auth.access_token')).toBeTruthy();
});

it.each([
  ['unknown account', undefined],
  ['used code', { status: 400, error: '验证码错误或已过期' }],
])('removes all data of a deleted account from the device after a lost response: %s', async (_, refusal) => {
  localStorage.setItem('sw.draft.u-complete_1', '"half a letter"');
  localStorage.setItem('sw.draft.u-many_1', '"a colleague’s letter"');
  localStorage.setItem('vostrel.edit.draft.v1.u-complete.writer', '{}');
  localStorage.setItem('vostrel.edit.draft.v1.u-many.writer', '{}');
  const order = { scope: 'checks', items: ['ACME'], until: Date.now() + 60_000 };
  const orders = ['u-complete', 'u-many', undefined].map((owner) => ({ ...order, user: owner, token: 'a' }));
  localStorage.setItem('sw.requests.unanswered', JSON.stringify(orders));
  localStorage.setItem('sw.chat.chat_messages_1', '[]');
  localStorage.setItem('sw.auth.embedded_pages_owner', '"u-complete"');
  localStorage.setItem('@sable-wren/device-id', 'device');
  sessionStorage.setItem('vostrel:file-focus', '{}');
  const onSignOut = vi.fn();
  window.addEventListener('UzoLogout', onSignOut, { once: true });
  await press(/账号注销/);
  await type('手机验证码', '123456');
  loseResponseTo('/auth/account');
  service.faults.add({ path: '/user-info/:id', offline: true, times: 1 });
  if (refusal) service.faults.add({ path: '/auth/account', ...refusal, times: 1 });
  await press('下一步');
  await press('确认注销');
  await waitFor(() => {
    expect([localStorage, sessionStorage].flatMap((store) => Object.keys(store)).toSorted()).toEqual([
      '@sable-wren/device-id',
      'sw.draft.u-many_1',
      'sw.requests.unanswered',
      'vostrel.edit.draft.v1.u-many.writer',
    ]);
  });
  expect(JSON.parse(localStorage.getItem('sw.requests.unanswered')!)).toEqual([orders[1]]);
  expect(onSignOut).toHaveBeenCalled();
  await waitFor(() => expect(Toast.getState().message?.text1).toBe('账号已成功注销'));
  await waitFor(() => expect(screen.queryByRole('dialog', { name: '注销账号' })).toBeNull());
});

test('also removes what a closing screen is about to store', async () => {
  const closing = pause(0).then(() => localStorage.setItem('sw.draft.u-complete_1', '"last words"'));
  await clearDevice('u-complete');
  await closing;
  expect(localStorage.getItem('sw.draft.u-complete_1')).toBeNull();
});

test('a lost session does not count as a deleted account; a running deletion cannot be cancelled', async () => {
  localStorage.setItem('sw.draft.u-complete_1', '"half a letter"');
  await press(/账号注销/);
  await type('手机验证码', '123456');
  await press('下一步');
  service.faults.add({ path: '/auth/account', status: 500, times: 1 });
  service.faults.add({ path: '/auth/account', status: 401 });
  service.faults.add({ path: '/user-info/:id', status: 401 });
  const finishDeleting = service.hold('DELETE /auth/account');
  await press('确认注销');
  await press('注销中...');
  await user.keyboard('{Escape}');
  screen.getByRole('button', { name: '注销中...' });
  finishDeleting();
  await waitFor(() => expect(screen.queryByRole('button', { name: '注销中...' })).toBeNull());
  // The second one looks for the result of the first.
  expect(service.requests.filter(({ method }) => method === 'DELETE')).toHaveLength(2);
  await waitFor(() => expect(Toast.getState().message?.text1).toBe('注销账号失败'));
  expect(localStorage.getItem('sw.draft.u-complete_1')).toBe('"half a letter"');
});

it('without an e-mail address, the phone is not confirmed, but the account can be deleted', async () => {
  await press(/邮箱地址/);
  await type('验证码', '123456');
  // The browser has repeated the request, whose code was used by then.
  const refusal = { status: 400, error: '验证码错误或已过期' };
  service.faults.add({ path: '/user-info/:id/unbind-email', afterwards: true, ...refusal, times: 1 });
  await press('确认解绑');
  await screen.findByText('未绑定');
  await press(/手机号码/);
  await waitFor(() => expect(Toast.getState().message?.text1).toBe('请先绑定邮箱'));
  expect(screen.queryByText('验证当前手机号')).toBeNull();
  await press(/账号注销/);
  await type('手机验证码', '123456');
  await press('下一步');
  await press('确认注销');
  await waitFor(() => expect(Toast.getState().message?.text1).toBe('账号已成功注销'));
});

it('without a phone, the account can be deleted; reports a code that could not be sent', async () => {
  cleanup();
  service.world.get(accounts).find(({ user_id }) => user_id === 'u-complete')!.phone = '';
  show();
  await press(/账号注销/);
  await user.click(screen.getByRole('radio', { name: '邮箱验证' }));
  service.faults.add({ path: '/auth/otp-custom', status: 500, times: 1 });
  await press('获取验证码');
  await waitFor(() => expect(Toast.getState().message?.type).toBe('error'));
  await press('获取验证码');
  await type('邮箱验证码', '123456');
  await press('下一步');
  await press('确认注销');
  await waitFor(() => expect(Toast.getState().message?.text1).toBe('账号已成功注销'));
});

it('shows an error instead of an unbound phone if the account cannot be read', async () => {
  cleanup();
  service.faults.add({ path: '/user-info/:id', status: 503 });
  show();
  await screen.findByText('账号信息加载失败');
  expect(screen.queryByText('未绑定')).toBeNull();
});
