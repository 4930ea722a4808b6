import { openLoginGate } from '@/routing/login-gate';
import { Button } from '../controls/button';
import { EmptyNotice } from '../controls/loading';

/** Shown in place of a guest's data, for example after the sign-in dialog was closed. */
export const GuestNotice = ({ text }: { text: string }) => (
  <EmptyNotice text={text}>
    <Button onClick={() => openLoginGate()}>登录</Button>
  </EmptyNotice>
);
