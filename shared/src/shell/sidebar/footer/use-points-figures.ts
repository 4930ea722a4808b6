import { useCreditContext } from '@/credit/store';
import { useNavigationContext } from '../../navigation/navigation-store';
import { pointsFigures, type PointsFigures } from './points-figures';

export function usePointsFigures(): PointsFigures {
  const user = useNavigationContext((state) => state.userInfo);
  const creditLoaded = useCreditContext((state) => state.creditLoaded);
  const account = useCreditContext((state) => state.account);
  const credit = useCreditContext((state) => state.credit);
  const quotaEnabled = useCreditContext((state) => state.quotaEnabled);
  const remainingQuota = useCreditContext((state) => state.remainingQuota);
  const backgroundCheckQuota = useCreditContext((state) => state.backgroundCheckQuota);
  return pointsFigures(
    { creditLoaded, account, credit, quotaEnabled, remainingQuota, backgroundCheckQuota },
    user,
  );
}
