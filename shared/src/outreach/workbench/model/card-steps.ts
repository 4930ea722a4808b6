import { readUtc } from '@/platform/time';
import { isAwaitingApproval } from '../../approval/plan-steps';
import type { OutreachPlanStep } from '../../model/plan';
import { isCancelledPlanStep } from '../../model/step-status';
import { localDateKey } from './local-date';

const stepTimestampMs = ({ executed_at, scheduled_at }: OutreachPlanStep): number | null =>
  readUtc(executed_at || scheduled_at)?.getTime() ?? null;

/**
 * The steps of the next day that has any, earliest first; else those of the last past day, latest first. Only the first step if none
 * has a time.
 */
function pickNearestFallbackSteps(
  steps: readonly OutreachPlanStep[],
  now: Date,
  timezone: string | null | undefined,
): OutreachPlanStep[] {
  const today = localDateKey(now, timezone) ?? '';
  const timed = steps.flatMap((step) => {
    const time = stepTimestampMs(step);
    return time === null ? [] : [{ step, time, day: localDateKey(new Date(time), timezone) ?? '' }];
  });
  const upcoming = timed.filter(({ day }) => day >= today).toSorted((a, b) => a.time - b.time);
  const nearest = upcoming.length ? upcoming : timed.toSorted((a, b) => b.time - a.time);
  return nearest.length
    ? nearest.filter(({ day }) => day === nearest[0]?.day).map(({ step }) => step)
    : steps.slice(0, 1);
}

interface PoolCardStepsQuery {
  /** All steps of the plan. */
  allSteps?: readonly OutreachPlanStep[] | undefined;
  /** The steps that the service selected for the card. */
  defaultSteps?: readonly OutreachPlanStep[] | undefined;
  expanded?: boolean;
  /** Steps decided on this card. They stay visible. */
  actedStepKeys?: readonly string[];
  timezone?: string | null | undefined;
  now?: Date;
}
export interface PoolCardSteps {
  visibleSteps: OutreachPlanStep[];
  totalCount: number;
  hasHiddenSteps: boolean;
  /** No step is due today, so the nearest ones are shown. */
  showingFallbackNearest: boolean;
}
/** The steps that a card shows: all, those relevant today, or else the nearest ones. */
export function selectPoolCardPlanSteps({
  allSteps = [],
  defaultSteps = [],
  expanded = false,
  actedStepKeys = [],
  timezone,
  now = new Date(),
}: PoolCardStepsQuery): PoolCardSteps {
  const acted = new Set(actedStepKeys);
  // If a step cancelled here disappeared, the next mail's buttons would move under the pointer and catch a second
  // click.
  const steps = (allSteps.length ? allSteps : defaultSteps).filter(
    (step) => !isCancelledPlanStep(step) || acted.has(step.step_key ?? ''),
  );
  const result = (visibleSteps: OutreachPlanStep[], showingFallbackNearest = false) => ({
    visibleSteps,
    totalCount: steps.filter((step) => !isCancelledPlanStep(step)).length,
    hasHiddenSteps: steps.length > visibleSteps.length,
    showingFallbackNearest,
  });
  if (expanded) return result(steps);
  const today = localDateKey(now, timezone);
  const alwaysShown = new Set([...acted, ...defaultSteps.flatMap(({ step_key }) => step_key ?? [])]);
  const relevant = steps.filter(
    (step) =>
      isAwaitingApproval(step) ||
      alwaysShown.has(step.step_key ?? '') ||
      [step.scheduled_at, step.executed_at].some((time) => localDateKey(time, timezone) === today),
  );
  if (relevant.length || !steps.length) return result(relevant);
  return result(pickNearestFallbackSteps(steps, now, timezone), true);
}
