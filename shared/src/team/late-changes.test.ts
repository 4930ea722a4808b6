import { act, renderHook, waitFor } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { useNavigationContext } from '@/navigation/navigation-context';
import { ClientStores } from '@/testing/client-stores';
import { failRequests } from '@/testing/simulation/failing-requests';
import { realClock } from '../../../service/core/clock';
import { testService } from '../../../service/testing';
import { useOrgContext, type OrgContextValue } from './store';

const service = testService({ as: 'admin', clock: realClock() });

test.each<['removeOrganizationUser' | 'transferSuperAdmin', (store: OrgContextValue) => unknown]>([
  ['removeOrganizationUser', ({ members }) => !members.some(({ user_id }) => user_id === 'u-colleague-1')],
  [
    'transferSuperAdmin',
    ({ members }) => members.find(({ user_id }) => user_id === 'u-colleague-1')?.user_role === 'super_admin',
  ],
])('%s succeeds if the service carries it out ten seconds after a 504', async (change, isDone) => {
  const { result } = renderHook(
    () => ({
      team: useOrgContext(),
      // Whose chats the administrator views.
      viewed: useNavigationContext((state) => state.selectedOrgMemberUserId),
      view: useNavigationContext((state) => state.setSelectedOrgMemberUserId),
    }),
    { wrapper: ClientStores },
  );
  await waitFor(() => expect(result.current.team.members).toHaveLength(24));
  act(() => result.current.view('u-colleague-1'));
  await act(() => result.current.team.refreshMembers());
  expect(result.current.team.organization).toMatchObject({ id: 501 });
  expect(result.current.viewed).toBe('u-colleague-1');
  const requests = failRequests((method) => method !== 'GET');
  requests.failNext('doneAfter504');
  vi.useFakeTimers();
  try {
    const changing = result.current.team[change]('u-colleague-1');
    await act(() => vi.advanceTimersByTimeAsync(15_000));
    expect(await changing).toMatchObject({ status: 200 });
    expect(isDone(result.current.team)).toBe(true);
    expect(result.current.viewed).toBeNull();
  } finally {
    requests.stop();
  }
});

test('shows no members of an organisation that the user has left', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { result } = renderHook(() => useOrgContext(), { wrapper: ClientStores });
  const expectMembers = (count: number) => waitFor(() => expect(result.current.members).toHaveLength(count));
  await expectMembers(24);
  act(() => result.current.setCurrentOrgId(502));
  await act(() => result.current.refreshMembers());
  expect(result.current).toMatchObject({ members: [], membersOf: null, membersFailed: true });

  act(() => result.current.setCurrentOrgId(501));
  await act(() => result.current.refreshMembers());
  await expectMembers(24);
  const answers = ['GET /organization/501', 'GET /organization/501/users'].map((read) => service.hold(read));
  const refreshed = [result.current.refreshOrganization(), result.current.refreshMembers()];
  await act(() => new Promise((sent) => setTimeout(sent, 50)));
  act(() => result.current.setCurrentOrgId(null));
  for (const answer of answers) answer();
  await act(() => Promise.all(refreshed));
  expect(result.current).toMatchObject({ organization: null, members: [], membersOf: null });
});
