export interface SmoothRevealOptions {
  /** The duration of one step in milliseconds. */
  frameMs: number;
  minCharsPerSecond: number;
  maxCharsPerSecond: number;
  /** The number of hidden characters at which the maximum speed is reached. */
  backlogBoostThreshold: number;
}
export const DEFAULT_SMOOTH_REVEAL_OPTIONS: SmoothRevealOptions = {
  frameMs: 50,
  minCharsPerSecond: 28,
  maxCharsPerSecond: 140,
  backlogBoostThreshold: 200,
};

const isPositive = (value: unknown): value is number => typeof value === 'number' && value > 0;

/** Replaces invalid options by their defaults. A given maximum is at least the minimum. */
function resolveOptions(custom: Partial<SmoothRevealOptions>): SmoothRevealOptions {
  const valid = Object.fromEntries(Object.entries(custom).filter(([, value]) => isPositive(value)));
  const options = { ...DEFAULT_SMOOTH_REVEAL_OPTIONS, ...valid };
  return isPositive(custom.maxCharsPerSecond)
    ? { ...options, maxCharsPerSecond: Math.max(options.maxCharsPerSecond, options.minCharsPerSecond) }
    : options;
}

/** Counts characters as the user sees them: an emoji is one. */
const getCodePointLength = (text: string): number => Array.from(text).length;

export const isAppendOnlyUpdate = (previous: string, next: string): boolean => next.startsWith(previous);

/**
 * Returns the part of the target that is still hidden; all of it if it does not start with the visible text.
 */
export const getPendingText = (displayed: string, target: string): string =>
  target.startsWith(displayed) ? target.slice(displayed.length) : target;

/** Returns the number of characters to show in one step, which increases with the backlog. */
export function getNextRevealCharCount(pending: string, options: Partial<SmoothRevealOptions> = {}): number {
  const waiting = getCodePointLength(pending);
  if (waiting === 0) return 0;
  const { frameMs, minCharsPerSecond, maxCharsPerSecond, backlogBoostThreshold } = resolveOptions(options);
  const speedFactor = Math.min(1, waiting / backlogBoostThreshold);
  const perSecond = minCharsPerSecond + (maxCharsPerSecond - minCharsPerSecond) * speedFactor;
  return Math.min(waiting, Math.max(1, Math.floor((perSecond * frameMs) / 1000)));
}

export const getNextRevealChunk = (pending: string, options?: Partial<SmoothRevealOptions>): string =>
  Array.from(pending).slice(0, getNextRevealCharCount(pending, options)).join('');

/** A backlog is shown within this many steps: 0.6 s, which leaves slow screens time to stay within a second. */
const STEPS_TO_CATCH_UP = 12;

/**
 * Increases the speed with the backlog, so that the visible text is never more than a second behind. It only decreases when
 * everything is visible: if it followed the backlog down, the last words would be late.
 */
export function createRevealPace(): (pending: string) => Partial<SmoothRevealOptions> {
  const { frameMs, maxCharsPerSecond } = DEFAULT_SMOOTH_REVEAL_OPTIONS;
  let backlog = 0;
  return (pending) => {
    const waiting = getCodePointLength(pending);
    backlog = waiting ? Math.max(backlog, waiting) : 0;
    const neededSpeed = (Math.ceil(backlog / STEPS_TO_CATCH_UP) * 1000) / frameMs;
    return { maxCharsPerSecond: Math.max(maxCharsPerSecond, neededSpeed), minCharsPerSecond: neededSpeed };
  };
}
