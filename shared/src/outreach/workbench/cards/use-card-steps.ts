import { useByTheClock } from '@/platform/time';
import { localDateKey, selectPoolCardPlanSteps } from '../model/step-window';

/** The steps that a card shows; with a new day those of that day, though nothing about the plan has changed. */
export function useCardSteps(query: Parameters<typeof selectPoolCardPlanSteps>[0]) {
  useByTheClock(() => localDateKey(new Date(), query.timezone));
  return selectPoolCardPlanSteps(query);
}
