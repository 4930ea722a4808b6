import { readUtc } from '@/platform/time';
import { hasInterruptResumeValue } from '@/conversation/interrupts';
import type { ChatMessage } from '@/conversation/types';
import { listOrEmpty, numberOrZero, textOrEmpty } from '@/platform/read-value';

/** Seconds counted so far, and the time since which the clock is running; null if it is stopped. */
interface ThinkingClock {
  seconds: number;
  since: number | null;
}

const parseTime = (value: unknown): number | null => readUtc(textOrEmpty(value))?.getTime() ?? null;
const wholeSeconds = (from: number, to: number): number => Math.max(0, Math.floor((to - from) / 1000));

type Thinking = Pick<ChatMessage, 'thinking' | 'thinking_seconds' | 'created_at' | 'interrupts'>;

/**
 * Calculates the thinking time. Waiting for the user does not count: the clock stops at a question and
 * continues with the answer.
 */
export function readThinkingClock(message: Thinking): ThinkingClock {
  if (!message.thinking) return { seconds: Math.floor(numberOrZero(message.thinking_seconds)), since: null };
  const createdAt = parseTime(message.created_at);
  const interrupts = listOrEmpty(message.interrupts).filter((entry) => entry !== null);
  let secondsBefore = 0;
  let resumedAt: number | null = null;
  for (const { thinking_seconds, interrupted_at, resume_value } of interrupts) {
    const stoppedAt = parseTime(interrupted_at);
    if (typeof thinking_seconds === 'number')
      secondsBefore = Math.max(secondsBefore, Math.floor(thinking_seconds));
    else if (stoppedAt !== null && createdAt !== null)
      secondsBefore = Math.max(secondsBefore, wholeSeconds(createdAt, stoppedAt));
    resumedAt = parseTime(resume_value?.resume_at) ?? resumedAt;
  }
  const last = interrupts.at(-1);
  if (last && !hasInterruptResumeValue(last)) return { seconds: secondsBefore, since: null };
  return resumedAt === null ? { seconds: 0, since: createdAt } : { seconds: secondsBefore, since: resumedAt };
}

/** Longer than any answer takes. */
const MAX_ANSWER_MS = 3_600_000;

/**
 * The start time comes from the service. If it is implausible, this computer's clock is wrong, and counting
 * starts now.
 */
export const correctClock = (clock: ThinkingClock, now: number): ThinkingClock =>
  clock.since === null || (clock.since <= now && now - clock.since < MAX_ANSWER_MS)
    ? clock
    : { ...clock, since: now };

export const secondsAt = ({ seconds, since }: ThinkingClock, now: number): number =>
  since === null ? seconds : seconds + wholeSeconds(since, now);
