import type { MemberType } from '@/credit/types';
import { getLeadCountLimitModalContent } from '../../model/tier-limits';
import { TierLimitDialog } from '../limits/TierLimitDialog';

interface Props {
  visible: boolean;
  requestedCount: number;
  limit: number;
  memberType: MemberType;
  onClose: () => void;
  onUpgrade: () => void;
}

export const LeadCountLimitExceededModal = ({ requestedCount, limit, memberType, ...dialog }: Props) => (
  <TierLimitDialog
    {...dialog}
    title="目标个数超出会员上限"
    width={560}
    usage={{ name: '所选目标个数', value: requestedCount, limitName: '当前会员可选上限', limit }}
    content={getLeadCountLimitModalContent(memberType, requestedCount)}
    unlocks="解锁更多目标个数"
    cardName="单次挖掘目标个数上限"
    inTierColor
  />
);
