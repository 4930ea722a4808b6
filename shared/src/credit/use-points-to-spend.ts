import { useNavigationContext } from '@/navigation/navigation-context';
import { getMorePointsText, pointsToSpend } from './member-type';
import { useCreditContext } from './store';

export function usePointsToSpend(write?: (points: number) => string): string {
  const user = useNavigationContext((state) => state.userInfo);
  return useCreditContext((state) => pointsToSpend(state, user, write));
}

export function useMorePointsText(): string {
  const user = useNavigationContext((state) => state.userInfo);
  return useCreditContext((state) => getMorePointsText(state, user));
}
