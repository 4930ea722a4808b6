import { html, json } from './answers';
import { pathTest } from './path-test';

/** Something that goes wrong on purpose. Without a kind of failure it answers 500. */
export interface Fault {
  /** As routes are written: "/chats/:id"; "/kb/*" is everything below, "/*" every interface but no page. */
  path: string;
  method?: string;
  /** How often it strikes; always when absent. */
  times?: number;
  /** Milliseconds to wait first; alone it only delays the true answer. */
  slow?: number;
  /** What was asked for is done before the answer goes wrong. */
  afterwards?: boolean;
  /** Ends the connection without an answer. */
  offline?: boolean;
  notJson?: boolean;
  /** Answers with this in place of what belongs there; 200 unless a status is named. */
  body?: unknown;
  status?: number;
  code?: number | string;
  error?: string;
  details?: Record<string, unknown>;
  /** Breaks the connection of a streamed answer after so many frames. 0 for any other: what was asked for is done, its answer lost. */
  cutAfter?: number;
}

/** What a broken connection looks like to `fetch`. */
export class ConnectionLost extends TypeError {
  constructor() {
    super('Failed to fetch');
  }
}

export class Faults {
  private active: Fault[] = [];

  /** Returns what takes the fault away again. */
  add(fault: Fault): () => void {
    this.active.push({ ...fault });
    const added = this.active.at(-1);
    return () => {
      this.active = this.active.filter((other) => other !== added);
    };
  }

  clear(): void {
    this.active = [];
  }

  get list(): readonly Fault[] {
    return this.active;
  }

  /** The fault that strikes this request, counted. */
  strike(method: string, path: string): Fault | undefined {
    const fault = this.active.find(
      (candidate) =>
        (!candidate.method || candidate.method.toUpperCase() === method) && pathTest(candidate.path)(path),
    );
    if (fault?.times !== undefined && (fault.times -= 1) <= 0) {
      this.active = this.active.filter((other) => other !== fault);
    }
    return fault;
  }
}

/** The answer a fault gives in place of the route's, if it gives any. */
export async function answerOf(fault: Fault): Promise<Response | undefined> {
  if (fault.slow) await new Promise((resolve) => setTimeout(resolve, fault.slow));
  if (fault.offline) throw new ConnectionLost();
  if (fault.notJson) return html('<html><body>502 Bad Gateway</body></html>', fault.status ?? 200);
  if ('body' in fault) return Response.json(fault.body, { status: fault.status ?? 200 });
  const delayOrCutOnly = (fault.slow !== undefined || fault.cutAfter !== undefined) && !fault.status;
  if (delayOrCutOnly && fault.code === undefined) return undefined;
  const status = fault.status ?? 500;
  const { code = status, error = '服务暂时不可用', details } = fault;
  return json({ code, error_code: code, error, message: error, details }, status);
}
