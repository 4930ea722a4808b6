import { readDuration, type Clock } from './clock';

/** Passed to seeds. Times are relative, so that the data never look old. */
export interface SeedContext {
  world: World;
  /** ISO time this many milliseconds before the world was created; negative for the future. */
  ago(ms: number): string;
  /** Parses sample data. They contain ages such as "3d ago" instead of times. */
  read(json: string): unknown;
}

/** Names a domain's data and creates them on first use. */
export interface DataDefinition<T> {
  name: string;
  seed(seeding: SeedContext): T;
}

/** Declares a domain's data (plain JSON). Any domain reads them with `world.get(…)` and changes them in place. */
export const defineData = <T extends object>(
  name: string,
  seed: (seeding: SeedContext) => T,
): DataDefinition<T> => ({
  name,
  seed,
});

/** A world as it is stored in the data file. */
export interface WorldData {
  /** Time at which the world was created. Sample data are older, what users do is newer. */
  born: number;
  /** The domains' data, by the name given to `defineData`. */
  parts: Record<string, unknown>;
  /** The last id given to each kind of record, and the ids given to names. */
  ids: Record<string, number>;
}

/** All data of one independent instance of the service, such as that of one test. */
export class World {
  readonly data: WorldData;
  /** Counts changes, so that the data file is only written when something changed. */
  changes = 0;

  constructor(
    readonly clock: Clock,
    data?: WorldData,
  ) {
    this.data = data ?? { born: clock.now(), parts: {}, ids: {} };
  }

  get<T extends object>({ name, seed }: DataDefinition<T>): T {
    const { parts } = this.data;
    if (!(name in parts)) {
      const ago = (ms: number) => new Date(this.data.born - ms).toISOString();
      const readTime = (_: string, value: unknown) =>
        typeof value === 'string' && /^[\d.]+[mhd] ago$/.test(value) ? ago(readDuration(value)) : value;
      const read = (json: string): unknown => JSON.parse(json, readTime);
      parts[name] = seed({ world: this, ago, read });
      this.changes += 1;
    }
    return parts[name] as T;
  }

  /** The records of one user. */
  ownedBy<T extends { user_id: unknown }>(records: DataDefinition<T[]>, user_id: unknown): T[] {
    return this.get(records).filter((record) => record.user_id === user_id);
  }

  byId<T extends { id: unknown }>(records: DataDefinition<T[]>, id: unknown): T | undefined {
    return this.get(records).find((record) => record.id === id);
  }

  /** Whether these data have been created yet. */
  has({ name }: DataDefinition<object>): boolean {
    return name in this.data.parts;
  }

  /** The same data at another time, to carry out what was due then. */
  at(time: number): World {
    this.changes += 1;
    return new World({ ...this.clock, now: () => time }, this.data);
  }

  set<T extends object>({ name }: DataDefinition<T>, value: T): void {
    this.data.parts[name] = value;
    this.changes += 1;
  }

  /** The next id for records of a kind; seeds use ids below 10000. */
  nextId(kind: string): number {
    const next = (this.data.ids[kind] ?? 10_000) + 1;
    this.data.ids[kind] = next;
    return next;
  }

  /** The id of a name, the same each time, even if no record with it is stored. */
  idOfName(kind: string, name: string): number {
    return (this.data.ids[`${kind} ${name}`] ??= this.nextId(kind));
  }

  /** The current ISO time, or the time this many milliseconds from now. */
  time(fromNow = 0): string {
    return new Date(this.clock.now() + fromNow).toISOString();
  }
}
