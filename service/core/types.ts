import type { Clock } from './clock';
import type { Faults } from './faults';
import type { World } from './world';

/** The files of the built client, for the pages that the service serves as a web site. */
export interface Site {
  /** The client's page with its settings for the world at this address. */
  page(base: string): Promise<string | null>;
  file(path: string): Promise<{ content: Uint8Array; type: string } | null>;
}

/** What was asked, newest last; tests look up what the client sent. */
export interface Asked {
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
  asked: Asked[];
  site: Site | undefined;
  /** Starts the world afresh. */
  reset(): void;
}
