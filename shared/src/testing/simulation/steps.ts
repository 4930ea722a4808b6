const FAILURES = [
  'none',
  'lost',
  'doneAfter504',
  'refused',
  'slow',
  'offline',
  'rejected',
  'overloaded',
  'intercepted',
] as const;
/** What becomes of the next request that matters; `failing-requests.ts` describes each. */
export type Failure = (typeof FAILURES)[number];

export interface Step {
  /** Names the action, so that a shortened sequence still means the same. */
  name: string;
  failure: Failure;
  /** Time until the next step. */
  ms: number;
}
/** All actions, with how often each is tried compared with the others. */
export type Weights<Name extends string = string> = Readonly<Record<Name, number>>;

const PAUSES_MS = [50, 300, 2000, 15_000];

/** Numbers from 0 to 1 that depend only on the seed. */
export function createRandom(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let value = Math.imul(state ^ (state >>> 15), 1 | state);
    value = (value + Math.imul(value ^ (value >>> 7), 61 | value)) ^ value;
    return ((value ^ (value >>> 14)) >>> 0) / 2 ** 32;
  };
}

/** Each sequence leaves out half of the rarer actions, so that the others meet more often. */
export function createSteps(weights: Weights, random: () => number): Step[] {
  const pick = <Item>(items: readonly Item[]) => items[Math.floor(random() * items.length)] as Item;
  const usual = Math.max(...Object.values(weights));
  const names = Object.entries(weights).flatMap(([name, weight]) =>
    weight === usual || random() < 0.5 ? Array.from({ length: weight }, () => name) : [],
  );
  return Array.from({ length: 8 + Math.floor(random() * 52) }, () => ({
    name: pick(names),
    failure: random() < 0.4 ? 'none' : pick(FAILURES),
    ms: pick(PAUSES_MS),
  }));
}

const SEPARATOR = ' · ';
/** For example `types +300 · confirms (slow) +50`. */
export const printSteps = (steps: readonly Step[]): string =>
  steps
    .map(({ name, failure, ms }) => `${name}${failure === 'none' ? '' : ` (${failure})`} +${ms}`)
    .join(SEPARATOR);
export const parseSteps = (text: string): Step[] =>
  text.split(SEPARATOR).map((step) => {
    const [, name, failure, ms] = /^(.+?)(?: \((\w+)\))? \+(\d+)$/.exec(step.trim()) ?? [];
    const known = FAILURES.find((other) => other === (failure ?? 'none'));
    if (!name || !known) throw new Error(`Not a step: ${step}`);
    return { name, failure: known, ms: Number(ms) };
  });

/** Removes steps and failures for as long as `isStillFound`. */
export async function shorten(
  steps: readonly Step[],
  isStillFound: (steps: readonly Step[]) => Promise<boolean>,
): Promise<readonly Step[]> {
  let shortest = steps;
  for (let size = Math.ceil(steps.length / 2); size; size = Math.floor(size / 2))
    for (let start = 0; start < shortest.length;) {
      const shorter = shortest.toSpliced(start, size);
      if (shorter.length && (await isStillFound(shorter))) shortest = shorter;
      else start += size;
    }
  for (const [index, step] of shortest.entries()) {
    const simpler = shortest.with(index, { ...step, failure: 'none' });
    if (step.failure !== 'none' && (await isStillFound(simpler))) shortest = simpler;
  }
  return shortest;
}
