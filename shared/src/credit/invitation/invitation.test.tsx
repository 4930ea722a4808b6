import { cleanup, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { ACCOUNTS, type AccountName } from '../../../../service/account/seed';
import { invitationCodeOf } from '../../../../service/credit/invitations';
import { balanceOf } from '../../../../service/credit/ledger';
import { testService } from '../../../../service/testing';
import { Toast } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { InvitationModal } from './InvitationModal';

const service = testService({ as: 'newcomer' });
const FRIENDS_CODE = invitationCodeOf(ACCOUNTS.many.user_id);
const pointsOf = (name: AccountName) => balanceOf(service.world, ACCOUNTS[name].user_id);
const show = vi.spyOn(Toast, 'show');
const notice = () => show.mock.lastCall?.[0].text1;

function follow(code: string, isOpen = false) {
  window.history.replaceState(null, '', `/#/chat?sId=${code}&tab=1`);
  const { rerender } = render(<InvitationModal isOpen={isOpen} onClose={vi.fn()} />, {
    wrapper: ClientStores,
  });
  return () => rerender(<InvitationModal isOpen onClose={vi.fn()} />);
}
afterEach(() => {
  show.mockClear();
  window.history.replaceState(null, '', '/');
});

it('the code of a followed link gives points to both, without a dialog', async () => {
  const before = [pointsOf('newcomer'), pointsOf('many')];
  const open = follow(FRIENDS_CODE);
  await waitFor(() => expect(notice()).toBe('邀请码兑换成功'));
  expect([pointsOf('newcomer'), pointsOf('many')]).toEqual(before.map((points) => points + 100));
  expect(window.location.hash).toBe('#/chat?tab=1');
  open();
  await screen.findByText(invitationCodeOf(ACCOUNTS.newcomer.user_id));
  expect(screen.queryByText('邀请码填写')).toBeNull();
});

it('the code of a link that was not heard of stays in the address, for the next start', async () => {
  const lineIsBack = service.faults.add({ path: '/invitation-code/activate-reward', offline: true });
  follow(FRIENDS_CODE);
  await waitFor(() => expect(notice()).toBe('网络异常，请稍后重试'));
  expect(window.location.hash).toContain(`sId=${FRIENDS_CODE}`);
  lineIsBack();
  cleanup();
  follow(FRIENDS_CODE);
  await waitFor(() => expect(notice()).toBe('邀请码兑换成功'));
  expect(window.location.hash).toBe('#/chat?tab=1');
});

it('a code that was refused stays to be mended; nobody is asked for a second one', async () => {
  const open = follow('NOBODY');
  await waitFor(() => expect(notice()).toBe('邀请码不存在'));
  open();
  const field = await screen.findByLabelText<HTMLInputElement>('邀请码');
  expect(field.value).toBe('NOBODY');
  await userEvent.clear(field);
  await userEvent.type(field, ` ${FRIENDS_CODE.slice(0, 3)}-_${FRIENDS_CODE.slice(3)}9{Enter}`);
  await waitFor(() => expect(notice()).toBe('邀请码兑换成功'));
  await waitFor(() => expect(screen.queryByText('邀请码填写')).toBeNull());
});

it('a code that is too long can be sent as the box shows it', async () => {
  follow(`${FRIENDS_CODE}77`, true);
  await waitFor(() => expect(screen.getByLabelText<HTMLInputElement>('邀请码').value).toBe(FRIENDS_CODE));
  expect(service.sent('POST /invitation-code/activate-reward')).toEqual([]);
  await userEvent.click(screen.getByRole('button', { name: '提交' }));
  await waitFor(() => expect(notice()).toBe('邀请码兑换成功'));
});

it('a code that is too short waits in the dialog and in the address', async () => {
  follow('ABC12', true);
  await waitFor(() => expect(screen.getByLabelText<HTMLInputElement>('邀请码').value).toBe('ABC12'));
  expect(window.location.hash).toContain('sId=ABC12');
  expect(service.sent('POST /invitation-code/activate-reward')).toEqual([]);
});
