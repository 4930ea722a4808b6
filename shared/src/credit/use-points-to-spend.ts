import { useNavigationContext } from '@/navigation/navigation-context';
import { displayTierOf, UNLIMITED_TIER } from './display-tier';
import { pointsToSpend } from './member-type';
import { useCreditContext } from './store';

const grouped = (points: number): string => points.toLocaleString();

/** What the user can spend, as the sidebar says it too. */
export function usePointsToSpend(write = grouped): string {
  const user = useNavigationContext((state) => state.userInfo);
  return useCreditContext((state) =>
    displayTierOf(state.account) === UNLIMITED_TIER ? '不限量' : write(pointsToSpend(state, user)),
  );
}
