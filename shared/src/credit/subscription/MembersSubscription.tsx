import { useState } from 'react';
import { useCreditContext } from '@/credit/store';
import { Button } from '@/design/controls/button';
import { useIsPhone } from '@/design/theme';
import { useNavigationContext } from '@/navigation/navigation-context';
import { isInActiveOrganization } from '@/navigation/organization-role';
import { CreditSubscriptionModal } from './CreditSubscriptionModal';

/**
 * Manages a WeChat subscription for members of an organisation. They see points pages instead of the membership centre,
 * and could not cancel the subscription otherwise.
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
