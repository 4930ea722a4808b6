import { errorResponse, html } from './responses';
import { compilePath } from './path-pattern';

/** A deliberate failure for tests. Without a kind of failure it responds with 500. */
export interface Fault {
  /** A route pattern such as "/chats/:id"; "/kb/*" matches everything below, "/*" every API call but no page. */
  path: string;
  method?: string;
  /** Number of requests that it affects; unlimited if omitted. */
  times?: number;
  /** Milliseconds to wait first; alone it only delays the normal response. */
  slow?: number;
  /** The request is carried out before its response fails. */
  afterwards?: boolean;
  /** Ends the connection without a response. */
  offline?: boolean;
  notJson?: boolean;
  /** Responds with this body instead of the real one; status 200 unless `status` is set. */
  body?: unknown;
  status?: number;
  code?: number | string;
  error?: string;
  details?: Record<string, unknown>;
  /**
   * Breaks the connection of a streamed response after this many frames. With 0, any other request is carried
   * out and its response lost.
   */
  cutAfter?: number;
}

/** The error with which `fetch` reports a broken connection. */
export class ConnectionLost extends TypeError {
  constructor() {
    super('Failed to fetch');
  }
}

export class Faults {
  private active: Fault[] = [];

  /** Returns a function that removes the fault. */
  add(fault: Fault): () => void {
    this.active.push({ ...fault });
    const added = this.active.at(-1);
    return () => {
      this.active = this.active.filter((other) => other !== added);
    };
  }

  /** Removes all faults, or those of one path. */
  clear(path?: string | null): void {
    this.active = path ? this.active.filter((fault) => fault.path !== path) : [];
  }

  get list(): readonly Fault[] {
    return this.active;
  }

  /** Returns the fault that applies to this request and counts its use. */
  take(method: string, path: string): Fault | undefined {
    const fault = this.active.find(
      (candidate) =>
        (!candidate.method || candidate.method.toUpperCase() === method) && compilePath(candidate.path)(path),
    );
    if (fault?.times !== undefined && (fault.times -= 1) <= 0) {
      this.active = this.active.filter((other) => other !== fault);
    }
    return fault;
  }
}

/** The response of a fault, or undefined when the route responds normally. */
export async function faultResponse(fault: Fault): Promise<Response | undefined> {
  if (fault.slow) await new Promise((resolve) => setTimeout(resolve, fault.slow));
  if (fault.offline) throw new ConnectionLost();
  if (fault.notJson) return html('<html><body>502 Bad Gateway</body></html>', fault.status ?? 200);
  if ('body' in fault) return Response.json(fault.body, { status: fault.status ?? 200 });
  const delayOrCutOnly = (fault.slow !== undefined || fault.cutAfter !== undefined) && !fault.status;
  if (delayOrCutOnly && fault.code === undefined) return undefined;
  const status = fault.status ?? 500;
  const { code = status, error: text = '服务暂时不可用', details } = fault;
  return errorResponse({ status, text, code, details });
}
