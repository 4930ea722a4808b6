import { readUtc } from '@/platform/time';
import { isAwaitingApproval } from '../../approval/plan-steps';
import type { OutreachPlanStep } from '../../model/plan';
import { isCancelledPlanStep } from '../../model/step-status';

/** Making one takes as long as a hundred readings, and a board reads thousands of days. */
const calendars = new Map<string, Intl.DateTimeFormat>();
const dayFormat = (timeZone?: string) =>
  new Intl.DateTimeFormat('en-CA', { ...(timeZone ? { timeZone } : {}), dateStyle: 'short' });
function calendarOf(zone: string): Intl.DateTimeFormat {
  const known = calendars.get(zone);
  if (known) return known;
  let calendar: Intl.DateTimeFormat;
  try {
    calendar = dayFormat(zone);
  } catch {
    calendar = dayFormat();
  }
  calendars.set(zone, calendar);
  return calendar;
}

/** "2026-12-21", a day of the zone; of the device where the zone is unknown. */
export function localDateKey(
  time: string | Date | null | undefined,
  timezone?: string | null,
): string | null {
  const date = readUtc(time);
  return date && calendarOf(timezone?.trim() ?? '').format(date);
}

export const stepTimestampMs = ({ executed_at, scheduled_at }: OutreachPlanStep): number | null =>
  readUtc(executed_at || scheduled_at)?.getTime() ?? null;

/** The next day that has steps, else the last one that had some. */
export function pickNearestFallbackSteps(
  steps: readonly OutreachPlanStep[],
  now: Date,
  timezone?: string | null,
): OutreachPlanStep[] {
  const today = localDateKey(now, timezone) ?? '';
  const timed = steps.flatMap((step) => {
    const time = stepTimestampMs(step);
    return time === null ? [] : [{ step, time, day: localDateKey(new Date(time), timezone) ?? '' }];
  });
  const ahead = timed.filter(({ day }) => day >= today).toSorted((a, b) => a.time - b.time);
  const nearest = ahead.length ? ahead : timed.toSorted((a, b) => b.time - a.time);
  return nearest.length
    ? nearest.filter(({ day }) => day === nearest[0]?.day).map(({ step }) => step)
    : steps.slice(0, 1);
}

interface PoolCardStepsQuery {
  /** The whole plan. */
  allSteps?: readonly OutreachPlanStep[] | undefined;
  /** Those that the service put on the card. */
  defaultSteps?: readonly OutreachPlanStep[] | undefined;
  expanded?: boolean;
  /** Decided on this card: they stay where they are. */
  actedStepKeys?: readonly string[];
  timezone?: string | null | undefined;
  now?: Date;
}
export interface PoolCardSteps {
  visibleSteps: OutreachPlanStep[];
  totalCount: number;
  hasHiddenSteps: boolean;
  /** Nothing is planned today: these are the nearest. */
  showingFallbackNearest: boolean;
}
/** Which steps of a plan a card shows, in the plan's order: what matters today, or all of them. */
export function selectPoolCardPlanSteps({
  allSteps = [],
  defaultSteps = [],
  expanded = false,
  actedStepKeys = [],
  timezone,
  now = new Date(),
}: PoolCardStepsQuery): PoolCardSteps {
  const acted = new Set(actedStepKeys);
  // One that was cancelled here would leave its place, and its buttons, to the next mail, just under a second press.
  const steps = (allSteps.length ? allSteps : defaultSteps).filter(
    (step) => !isCancelledPlanStep(step) || acted.has(step.step_key ?? ''),
  );
  const shown = (visibleSteps: OutreachPlanStep[], showingFallbackNearest = false) => ({
    visibleSteps,
    totalCount: steps.filter((step) => !isCancelledPlanStep(step)).length,
    hasHiddenSteps: steps.length > visibleSteps.length,
    showingFallbackNearest,
  });
  if (expanded) return shown(steps);
  const today = localDateKey(now, timezone);
  const keys = new Set([...acted, ...defaultSteps.flatMap(({ step_key }) => step_key ?? [])]);
  const due = steps.filter(
    (step) =>
      isAwaitingApproval(step) ||
      keys.has(step.step_key ?? '') ||
      [step.scheduled_at, step.executed_at].some((time) => localDateKey(time, timezone) === today),
  );
  if (due.length || !steps.length) return shown(due);
  return shown(pickNearestFallbackSteps(steps, now, timezone), true);
}
