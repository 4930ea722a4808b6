import { cleanup, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { ACCOUNTS, type AccountName } from '../../../../service/account/seed';
import { invitationCodeOf } from '../../../../service/credit/invitation-code';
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

function openLink(code: string, isOpen = false) {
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

it('redeems the code of a link for both users, without a dialog', async () => {
  const before = [pointsOf('newcomer'), pointsOf('many')];
  const open = openLink(FRIENDS_CODE);
  await waitFor(() => expect(notice()).toBe('邀请码兑换成功'));
  expect([pointsOf('newcomer'), pointsOf('many')]).toEqual(before.map((points) => points + 100));
  expect(window.location.hash).toBe('#/chat?tab=1');
  open();
  await screen.findByText(invitationCodeOf(ACCOUNTS.newcomer.user_id));
  expect(screen.queryByText('邀请码填写')).toBeNull();
});

it('keeps the code in the address for the next start if the service is unreachable', async () => {
  const removeFault = service.faults.add({ path: '/invitation-code/activate-reward', offline: true });
  openLink(FRIENDS_CODE);
  await waitFor(() => expect(notice()).toBe('网络异常，请稍后重试'));
  expect(window.location.hash).toContain(`sId=${FRIENDS_CODE}`);
  removeFault();
  cleanup();
  openLink(FRIENDS_CODE);
  await waitFor(() => expect(notice()).toBe('邀请码兑换成功'));
  expect(window.location.hash).toBe('#/chat?tab=1');
});

it('keeps a rejected code for correction, and hides the form after success', async () => {
  const open = openLink('NOBODY');
  await waitFor(() => expect(notice()).toBe('邀请码不存在'));
  open();
  const field = await screen.findByLabelText<HTMLInputElement>('邀请码');
  expect(field.value).toBe('NOBODY');
  await userEvent.clear(field);
  await userEvent.type(field, ` ${FRIENDS_CODE.slice(0, 3)}-_${FRIENDS_CODE.slice(3)}9{Enter}`);
  await waitFor(() => expect(notice()).toBe('邀请码兑换成功'));
  await waitFor(() => expect(screen.queryByText('邀请码填写')).toBeNull());
});

it('shortens a long code to the length of the field', async () => {
  openLink(`${FRIENDS_CODE}77`, true);
  await waitFor(() => expect(screen.getByLabelText<HTMLInputElement>('邀请码').value).toBe(FRIENDS_CODE));
  expect(service.sent('POST /invitation-code/activate-reward')).toEqual([]);
  await userEvent.click(screen.getByRole('button', { name: '提交' }));
  await waitFor(() => expect(notice()).toBe('邀请码兑换成功'));
});

it('keeps a short code in the dialog and in the address', async () => {
  openLink('ABC12', true);
  await waitFor(() => expect(screen.getByLabelText<HTMLInputElement>('邀请码').value).toBe('ABC12'));
  expect(window.location.hash).toContain('sId=ABC12');
  expect(service.sent('POST /invitation-code/activate-reward')).toEqual([]);
});
