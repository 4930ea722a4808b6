/*
 * Runs the invitation component and the organisation store against a simulated service in which
 * the signed-in account is `invited`. The first four tests render the invitation, answer it and
 * check that it closes, with a different disturbance placed between the click and the result. They
 * read the answers that reached the service from `service.sent`, so a wrong or repeated answer
 * shows up even if the screen looks right. The last test renders no component of its own and
 * watches the store through a hook.
 */
import { act, fireEvent, render, renderHook, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test, vi } from 'vitest';
import { OrganizationInvitation } from '@/shell/frame/OrganizationInvitation';
import { useNavigationContext } from '@/navigation/navigation-context';
import { Toast, ToastComponent } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { failRequests } from '@/testing/simulation/failing-requests';
import { startRouter } from '@/testing/start-router';
import { ACCOUNTS } from '../../../service/account/seed';
import { requestAs } from '../../../service/ask';
import { testService } from '../../../service/testing';
import { useOrgContext } from './store';
import './fill-slots';

const service = testService({ as: 'invited' });
const ANSWER = 'POST /organization/501/user/invitation';
const accept = async () => userEvent.click(await screen.findByText('接受'));

test('shows an invitation until the service accepts the response', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  startRouter('/chat');
  render(
    <>
      <OrganizationInvitation />
      <ToastComponent />
    </>,
    { wrapper: ClientStores },
  );
  const error = '您已加入其他企业，请先退出';
  // Because of `times: 1` the fault is used up by the first click. The invitation has to stay open
  // for the second click to find its button.
  service.faults.add({ path: '/organization/:org/user/invitation', status: 409, error, times: 1 });
  await accept();
  await screen.findByText(error);
  // The second answer succeeds, but the next reading of the user record fails. The invitation must
  // close all the same.
  service.faults.add({ path: '/user-info/:id', status: 500, times: 1 });
  await accept();
  await waitFor(() => expect(screen.queryByText('团队邀请')).toBeNull());
  expect(service.sent(ANSWER).at(-1)).toEqual({ action: 'accept' });
});

test('answers an invitation only once, even during a slow refresh of the user record', async () => {
  startRouter('/chat');
  render(<OrganizationInvitation />, { wrapper: ClientStores });
  // Found before the answer is sent, so that the later click needs no search while the invitation
  // is closing.
  const reject = await screen.findByText('拒绝');
  // The slowed refresh keeps a gap between the accepted answer and the new user record, in which
  // the second button is clicked.
  service.faults.add({ path: '/user-info/:id', slow: 200, times: 1 });
  await accept();
  await waitFor(() => expect(service.sent(ANSWER)).toHaveLength(1));
  await userEvent.click(reject);
  await waitFor(() => expect(screen.queryByText('团队邀请')).toBeNull());
  expect(service.sent(ANSWER)).toEqual([{ action: 'accept' }]);
});

test('closes an invitation that was already accepted elsewhere', async () => {
  startRouter('/chat');
  render(<OrganizationInvitation />, { wrapper: ClientStores });
  await screen.findByText('接受');
  // This answer goes straight to the service, so the component still shows the invitation and its
  // own answer comes second.
  await requestAs(service, 'invited')('POST', '/organization/501/user/invitation', { action: 'accept' });
  await accept();
  await waitFor(() => expect(screen.queryByText('团队邀请')).toBeNull());
});

test('joins if the service carries out the answer ten seconds after a 504', async () => {
  startRouter('/chat');
  render(<OrganizationInvitation />, { wrapper: ClientStores });
  const button = await screen.findByText('接受');
  const notice = vi.spyOn(Toast, 'show');
  const requests = failRequests((method) => method === 'POST');
  requests.failNext('doneAfter504');
  // Fake timers start after `findByText`, which polls in real time. The click uses `fireEvent`
  // because `userEvent` waits on timers itself.
  vi.useFakeTimers();
  try {
    fireEvent.click(button);
    // Fifteen seconds go past the ten after which the answer is carried out.
    await act(() => vi.advanceTimersByTimeAsync(15_000));
    expect(screen.queryByText('团队邀请')).toBeNull();
    expect(notice).not.toHaveBeenCalledWith(expect.objectContaining({ type: 'error' }));
  } finally {
    requests.stop();
  }
});

test('clears organisation and members after the user has left', async () => {
  const { result } = renderHook(
    () => ({ org: useOrgContext(), refreshUserInfo: useNavigationContext((state) => state.refreshUserInfo) }),
    { wrapper: ClientStores },
  );
  // Seeing the 24 members first proves that the empty list below comes from leaving and not from a
  // store that was never filled.
  await waitFor(() => expect(result.current.org.members).toHaveLength(24));
  await requestAs(service, 'admin')('DELETE', `/organization/501/user/${ACCOUNTS.invited.user_id}`);
  await act(() => result.current.refreshUserInfo());
  await waitFor(() =>
    expect(result.current.org).toMatchObject({ organization: null, currentOrgId: null, members: [] }),
  );
});
