import type { ReactNode } from 'react';
import { useStoredReading } from '@/core/reading';
import { EmptyNotice } from '@/design/controls/loading';
import { Loaded } from '@/design/screen';
import { useNavigationContext } from '@/navigation/navigation-context';
import { useOrgContext } from './store';

/** Renders its children once the user's organisation is known, or a notice if there is none. */
export function OrganizationOnly({ children }: { children: (orgId: number) => ReactNode }) {
  const orgId = useOrgContext((state) => state.currentOrgId);
  const hasNone = useNavigationContext(({ userInfo }) => userInfo !== null && !userInfo.org_id);
  const failure = useNavigationContext((state) => state.userInfoFailed);
  const retry = useNavigationContext((state) => state.refreshUserInfo);
  const reading = useStoredReading(hasNone || null, failure, () => retry());
  if (orgId !== null && reading.state !== 'signedOut') return children(orgId);
  return (
    <Loaded reading={reading} name="团队信息">
      {() => <EmptyNotice text="暂无团队信息" />}
    </Loaded>
  );
}
