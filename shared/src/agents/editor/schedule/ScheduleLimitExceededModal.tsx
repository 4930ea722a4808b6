import type { MemberType } from '@/credit/types';
import { getScheduleLimitModalContent } from '../../model/tier-limits';
import { TierLimitDialog } from '../limits/TierLimitDialog';

interface Props {
  visible: boolean;
  used: number;
  limit: number;
  memberType: MemberType;
  onClose: () => void;
  onUpgrade: () => void;
}

export const ScheduleLimitExceededModal = ({ used, limit, memberType, ...dialog }: Props) => (
  <TierLimitDialog
    {...dialog}
    title="自动运行已达上限"
    width={480}
    usage={{ name: '当前已开启自动运行数量', value: used, limitName: '可开启自动运行上限', limit }}
    content={getScheduleLimitModalContent(memberType)}
    unlocks="解锁更多自动运行"
    cardName="可开启自动运行上限"
  />
);
