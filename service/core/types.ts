import type { Clock } from './clock';
import type { Faults } from './faults';
import type { World } from './world';

/** The files of the built client, which the service serves as a web site. */
export interface Site {
  /** The client's HTML page, which sends its requests to the world at this address. */
  page(base: string): Promise<string | null>;
  file(path: string): Promise<{ content: Uint8Array; type: string } | null>;
}

/** A received request, kept for the developer page and for tests. */
export interface ReceivedRequest {
  method: string;
  path: string;
  query: string;
  status: number;
  at: number;
  body: unknown;
}

export interface Service {
  fetch(request: Request): Promise<Response>;
  world: World;
  clock: Clock;
  faults: Faults;
  /** Received requests, newest last. */
  requests: ReceivedRequest[];
  site: Site | undefined;
  /** Replaces the world with fresh data. */
  reset(): void;
}
