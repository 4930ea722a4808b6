/*
 * Joins the credit store and the user record into display figures, and adds a retry that requests
 * credit and quota again.
 */
import { useShallow } from 'zustand/react/shallow';
import { useCreditContext, useCreditStore } from '@/credit/store';
import { useNavigationContext } from '@/navigation/navigation-context';
import { pointsFigures, type PointsFigures } from './points-figures';

export function usePointsFigures(): PointsFigures & { retry: () => void } {
  const user = useNavigationContext((state) => state.userInfo);
  const credit = useCreditStore();
  // pointsFigures builds a new object on each call; the shallow comparison keeps the old one while
  // its fields are equal.
  const figures = useCreditContext(useShallow((state) => pointsFigures(state, user)));
  const retry = () => {
    const { refreshCredit, refreshBackgroundCheckQuota } = credit.getState();
    void refreshCredit();
    void refreshBackgroundCheckQuota();
  };
  return { ...figures, retry };
}
