import { useShallow } from 'zustand/react/shallow';
import { useCreditContext } from '@/credit/store';
import { useNavigationContext } from '@/navigation/navigation-context';
import { pointsFigures, type PointsFigures } from './points-figures';

export function usePointsFigures(): PointsFigures {
  const user = useNavigationContext((state) => state.userInfo);
  return useCreditContext(useShallow((state) => pointsFigures(state, user)));
}
