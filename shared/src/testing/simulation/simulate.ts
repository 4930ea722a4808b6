import { appendFileSync } from 'node:fs';
import { act, cleanup } from '@testing-library/react';
import * as React from 'react';
import { expect, test, vi } from 'vitest';
import { Toast } from '@/platform/toast';
import { createRandom, createSteps, parseSteps, printSteps, shorten } from './steps';
import type { Failure, Step, Weights } from './steps';

/** What the user, another window, another device or the service can do now; undefined or false if it is not possible. */
export type Action = (() => unknown) | undefined | false;

export interface Scenario<Name extends string> {
  weights: Weights<Name>;
  /** Resets the service and mounts the screen. The device's storage is empty. */
  start(): Promise<unknown>;
  find(name: Name, failure: Failure): Action;
  /**
   * What is wrong after everything has settled, as "kind: details". Finds of one kind are reported once.
   */
  problems(): string[] | Promise<string[]>;
  /** How often the sequence reached what is at stake, such as `{ payments: 2 }`. One that is never reached proves nothing. */
  reached(): Record<string, number>;
  stop(): unknown;
  /** The most sequences of `npm test`, which ends once everything in `reached` was reached. */
  runs: number;
  /** Sequences that have broken a rule, as `npm run simulate` prints them. */
  finds?: readonly string[];
}

/** Modules take real time to load. What an action loads must be there before simulated time passes. */
const LOADING_MS = 20;

/** Lets simulated time pass. */
export const pass = (ms: number): Promise<void> =>
  act(async () => {
    await vi.dynamicImportSettled();
    await vi.advanceTimersByTimeAsync(LOADING_MS);
    await vi.dynamicImportSettled();
    await vi.advanceTimersByTimeAsync(ms - LOADING_MS);
  });

/** The device sleeps. When it wakes up, all timers are due at once. */
export const sleep = (): void => void vi.advanceTimersByTime(600_000);

/** Noon in Beijing on an ordinary Wednesday. */
const START = Date.UTC(2026, 2, 11, 4);
const SETTLE_MS = 60_000;
const TIMEOUT_MS = 3_600_000;

// Recording a stack for each element takes React a tenth of the time, and nobody reads its warnings during a search.
if (process.env['SIMULATION_REPORT']) {
  const internals = Reflect.get(React, '__CLIENT_INTERNALS_DO_NOT_USE_OR_WARN_USERS_THEY_CANNOT_UPGRADE');
  Object.defineProperty(internals, 'recentlyCreatedOwnerStacks', { get: () => Infinity, set: () => {} });
}

interface Outcome {
  /** The steps that were possible. */
  steps: Step[];
  problems: string[];
  reached: Record<string, number>;
}
const kindOf = (problem: string) => problem.split(':', 1)[0] ?? '';

async function run<Name extends string>(scenario: Scenario<Name>, steps: readonly Step[]): Promise<Outcome> {
  vi.useFakeTimers({ now: START });
  const done: Step[] = [];
  try {
    localStorage.clear();
    sessionStorage.clear();
    Toast.hide();
    await scenario.start();
    for (const step of steps) {
      const action = scenario.find(step.name as Name, step.failure);
      // Takes no time, so that sequences can contain many steps that turn out to be impossible.
      if (!action) continue;
      done.push(step);
      await act(async () => {
        await action();
      });
      await pass(step.ms);
    }
    await pass(SETTLE_MS);
    return { steps: done, problems: await scenario.problems(), reached: scenario.reached() };
  } finally {
    await scenario.stop();
    cleanup();
    await vi.advanceTimersByTimeAsync(1000);
    vi.useRealTimers();
  }
}

function muteConsole(): void {
  for (const method of ['error', 'info', 'log', 'warn'] as const) vi.spyOn(console, method).mockReturnValue();
}

/**
 * Tests that random sequences of actions and failures in simulated time break none of the scenario's rules. Continues after a
 * find, and reduces one of each kind to its shortest form. `npm run simulate` sets the variables and searches on.
 */
export function simulate<Name extends string>(title: string, scenario: Scenario<Name>): void {
  const { RUNS, SEED = 1, STEPS, SIMULATION_REPORT } = process.env;
  const runs = Number(RUNS ?? scenario.runs);
  const known = STEPS ? [STEPS] : SIMULATION_REPORT ? [] : (scenario.finds ?? []);
  test.each(known)(
    `${title}: %s`,
    async (steps) => {
      muteConsole();
      expect((await run(scenario, parseSteps(steps))).problems).toEqual([]);
    },
    TIMEOUT_MS,
  );
  if (STEPS) return;

  test(
    title,
    async () => {
      muteConsole();
      const random = createRandom(Number(SEED));
      const finds: Record<string, { problem: string; steps: string }> = {};
      const reached: Record<string, number> = {};
      // A fixed seed tries the same sequences every time, so more of them would find nothing new.
      const isProved = () => !RUNS && Object.values(reached).every((count) => count > 0);
      for (let index = 0; index < runs && !(index && isProved()); index++) {
        const outcome = await run(scenario, createSteps(scenario.weights, random));
        for (const [name, count] of Object.entries(outcome.reached))
          reached[name] = (reached[name] ?? 0) + count;
        for (const problem of outcome.problems) {
          const kind = kindOf(problem);
          if (finds[kind]) continue;
          const shortest = await shorten(outcome.steps, async (steps) =>
            (await run(scenario, steps)).problems.some((other) => kindOf(other) === kind),
          );
          finds[kind] = { problem, steps: printSteps(shortest) };
        }
      }
      if (SIMULATION_REPORT)
        appendFileSync(SIMULATION_REPORT, `${JSON.stringify({ sequences: runs, reached, finds })}\n`);
      expect(finds).toEqual({});
      expect(Object.entries(reached).filter(([, count]) => !count)).toEqual([]);
    },
    TIMEOUT_MS,
  );
}
