import { useState } from 'react';
import { useCreditContext } from '@/credit/store';
import { Button } from '@/design/controls/button';
import { useIsPhone } from '@/design/theme';
import { useNavigationContext } from '@/navigation/navigation-context';
import { isInActiveOrganization } from '@/navigation/organization-role';
import { CreditSubscriptionModal } from './CreditSubscriptionModal';

/**
 * Whoever has joined an organisation comes to its points in place of the membership centre. The membership that WeChat
 * still pays each month from their own pocket must not be out of reach there.
 */
export function MembersSubscription() {
  const isMember = useNavigationContext(({ userInfo }) => isInActiveOrganization(userInfo));
  const isPaying = useCreditContext(({ wechatSubscription }) => wechatSubscription?.status === 'SIGNED');
  const isCompact = useIsPhone();
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      {isMember && isPaying ? <Button onClick={() => setOpen(true)}>订阅管理</Button> : null}
      {isOpen ? <CreditSubscriptionModal isCompact={isCompact} onClose={() => setOpen(false)} /> : null}
    </>
  );
}
