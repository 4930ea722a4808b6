import type { ReactNode } from 'react';
import { EmptyNotice } from '@/design/controls/loading';
import { Loaded } from '@/design/screen';
import { GuestNotice, useIsGuest } from '@/navigation/GuestNotice';
import { useNavigationContext } from '@/navigation/navigation-context';
import { useOrgContext } from './store';

/** Renders its children once the user's organisation is known, or a notice if there is none. */
export function OrganizationOnly({ children }: { children: (orgId: number) => ReactNode }) {
  const orgId = useOrgContext((state) => state.currentOrgId);
  const hasNone = useNavigationContext(({ userInfo }) => userInfo !== null && !userInfo.org_id);
  const failure = useNavigationContext((state) => state.userInfoFailed);
  const retry = useNavigationContext((state) => state.refreshUserInfo);
  const isGuest = useIsGuest();
  if (isGuest) return <GuestNotice text="登录后查看你的团队" />;
  if (orgId !== null) return children(orgId);
  return (
    <Loaded reading={{ data: hasNone || undefined, failure, retry: () => retry() }} name="团队信息">
      {() => <EmptyNotice text="暂无团队信息" />}
    </Loaded>
  );
}
