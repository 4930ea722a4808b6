import { defineData, type World } from './world';

interface JobRecord {
  id: number;
  kind: string;
  started_at: number;
  settled: boolean;
  data: unknown;
}

const jobRecords = defineData('jobs', (): JobRecord[] => []);

interface Plan<T> {
  /** The stages in order, with their durations in milliseconds. */
  stages: Record<string, number>;
  /** Writes the result into the world; runs once, before the first request after the end. */
  finish?(world: World, data: T, job: { id: number; at: number }): void;
}

interface JobStatus<T> {
  id: number;
  /** Name of the current stage; the last one after the end. */
  stage: string;
  done: boolean;
  data: T;
}

const kinds = new Map<string, Plan<unknown>>();
const durationOf = (plan: Plan<unknown>) => Object.values(plan.stages).reduce((sum, ms) => sum + ms, 0);

/** Defines work that takes a while. Only its start is stored; progress is computed from the clock, so advancing the clock finishes it. */
export function defineJob<T>(kind: string, plan: Plan<T>) {
  kinds.set(kind, plan);
  const statusOf = (world: World, { id, started_at, data }: JobRecord): JobStatus<T> => {
    let remaining = world.clock.now() - started_at;
    const current = Object.entries(plan.stages).find(([, ms]) => (remaining -= ms) < 0);
    const stage = current?.[0] ?? Object.keys(plan.stages).at(-1) ?? '';
    return { id, stage, done: !current, data: data as T };
  };
  return {
    start(world: World, data: T): JobStatus<T> {
      const job = { id: world.nextId('job'), kind, started_at: world.clock.now(), settled: false, data };
      world.get(jobRecords).push(job);
      return statusOf(world, job);
    },
    all: (world: World): JobStatus<T>[] =>
      world
        .get(jobRecords)
        .filter((job) => job.kind === kind)
        .map((job) => statusOf(world, job)),
  };
}

const updaters: ((world: World) => void)[] = [];
/** Registers a function that updates a domain's time-dependent data before every request, for work that has no fixed stages. */
export const beforeEachRequest = (settle: (world: World) => void): void => void updaters.push(settle);

const endOf = (job: JobRecord) => job.started_at + durationOf(kinds.get(job.kind) ?? { stages: {} });

/** Finishes all jobs that are due, in the order of their ends. */
export function finishDueJobs(world: World): void {
  for (const settle of updaters) settle(world);
  for (;;) {
    const due = world
      .get(jobRecords)
      .filter((job) => !job.settled && endOf(job) <= world.clock.now())
      .toSorted((a, b) => endOf(a) - endOf(b))[0];
    if (!due) return;
    due.settled = true;
    world.changes += 1;
    kinds.get(due.kind)?.finish?.(world, due.data, { id: due.id, at: endOf(due) });
  }
}
