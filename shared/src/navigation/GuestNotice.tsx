import { useAuthContext } from '@/core/auth';
import { Button } from '@/design/controls/button';
import { EmptyNotice } from '@/design/controls/loading';
import { openLoginGate } from '@/routing/login-gate';

/** Whether nobody is signed in; false while the stored session is being read. */
export const useIsGuest = (): boolean =>
  useAuthContext(({ isAuthenticated, loading }) => !isAuthenticated && !loading);

/** Shown in place of a guest's data, for example after the sign-in dialog was closed. */
export const GuestNotice = ({ text }: { text: string }) => (
  <EmptyNotice text={text}>
    <Button onClick={() => openLoginGate()}>登录</Button>
  </EmptyNotice>
);
