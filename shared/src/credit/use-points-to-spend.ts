import { useNavigationContext } from '@/navigation/navigation-context';
import { pointsToSpend } from './member-type';
import { useCreditContext } from './store';

export function usePointsToSpend(): number {
  const user = useNavigationContext((state) => state.userInfo);
  return useCreditContext((state) => pointsToSpend(state, user));
}
