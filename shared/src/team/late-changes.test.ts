import { act, renderHook, waitFor } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { useNavigationContext } from '@/navigation/navigation-context';
import { ClientStores } from '@/testing/client-stores';
import { failRequests } from '@/testing/simulation/failing-requests';
import { realClock } from '../../../service/core/clock';
import { testService } from '../../../service/testing';
import { useOrgContext, type OrgContextValue } from './store';

testService({ as: 'admin', clock: realClock() });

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
