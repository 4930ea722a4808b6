export interface SmoothRevealOptions {
  /** Milliseconds of one step. */
  frameMs: number;
  minCharsPerSecond: number;
  maxCharsPerSecond: number;
  /** Hidden characters at which the greatest speed is reached. */
  backlogBoostThreshold: number;
}
export const DEFAULT_SMOOTH_REVEAL_OPTIONS: SmoothRevealOptions = {
  frameMs: 50,
  minCharsPerSecond: 28,
  maxCharsPerSecond: 140,
  backlogBoostThreshold: 200,
};

const isPositive = (value: unknown): value is number => typeof value === 'number' && value > 0;

function resolveOptions(given: Partial<SmoothRevealOptions>): SmoothRevealOptions {
  const valid = Object.fromEntries(Object.entries(given).filter(([, value]) => isPositive(value)));
  const options = { ...DEFAULT_SMOOTH_REVEAL_OPTIONS, ...valid };
  return isPositive(given.maxCharsPerSecond)
    ? { ...options, maxCharsPerSecond: Math.max(options.maxCharsPerSecond, options.minCharsPerSecond) }
    : options;
}

/** Counts characters as the reader does: an emoji is one. */
export const getCodePointLength = (text: string): number => Array.from(text).length;

export const isAppendOnlyUpdate = (previous: string, next: string): boolean => next.startsWith(previous);

/** What of the target is still hidden; all of it when it does not go on from what is shown. */
export const getPendingText = (displayed: string, target: string): string =>
  target.startsWith(displayed) ? target.slice(displayed.length) : target;

/** Characters to add in one step: more of them, the more are waiting. */
export function getNextRevealCharCount(pending: string, given: Partial<SmoothRevealOptions> = {}): number {
  const waiting = getCodePointLength(pending);
  if (waiting === 0) return 0;
  const { frameMs, minCharsPerSecond, maxCharsPerSecond, backlogBoostThreshold } = resolveOptions(given);
  const haste = Math.min(1, waiting / backlogBoostThreshold);
  const perSecond = minCharsPerSecond + (maxCharsPerSecond - minCharsPerSecond) * haste;
  return Math.min(waiting, Math.max(1, Math.floor((perSecond * frameMs) / 1000)));
}

export const getNextRevealChunk = (pending: string, given?: Partial<SmoothRevealOptions>): string =>
  Array.from(pending).slice(0, getNextRevealCharCount(pending, given)).join('');

/** Steps in which a backlog is shown, 0.6 s: room enough for a slow screen to stay within a second. */
const STEPS_TO_CATCH_UP = 12;

/**
 * Raises the greatest speed with the backlog, so that nobody reads more than a second behind. The speed holds until
 * everything is shown; falling with the backlog it would leave the last words waiting.
 */
export function createRevealPace(): (pending: string) => Partial<SmoothRevealOptions> {
  const { frameMs, maxCharsPerSecond } = DEFAULT_SMOOTH_REVEAL_OPTIONS;
  let backlog = 0;
  return (pending) => {
    const waiting = getCodePointLength(pending);
    backlog = waiting ? Math.max(backlog, waiting) : 0;
    const needed = (Math.ceil(backlog / STEPS_TO_CATCH_UP) * 1000) / frameMs;
    return { maxCharsPerSecond: Math.max(maxCharsPerSecond, needed), minCharsPerSecond: needed };
  };
}
