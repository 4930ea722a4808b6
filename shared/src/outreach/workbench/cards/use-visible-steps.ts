import { useTimeText } from '@/platform/time';
import { selectPoolCardPlanSteps } from '../model/card-steps';
import { localDateKey } from '../model/local-date';

/** The visible steps of a card. Recalculated at midnight, since they depend on the date. */
export function useVisibleSteps(query: Parameters<typeof selectPoolCardPlanSteps>[0]) {
  useTimeText(() => localDateKey(new Date(), query.timezone));
  return selectPoolCardPlanSteps(query);
}
