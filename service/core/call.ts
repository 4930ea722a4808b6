import type { Clock } from './clock';
import { HttpError } from './responses';
import type { Session } from './sessions';
import type { Service } from './types';
import type { World } from './world';

/** One request as a route handler sees it. */
export class Call {
  readonly query: URLSearchParams;
  /** Number of frames after which a fault cuts this call's stream. */
  cutAfter: number | undefined;

  constructor(
    readonly service: Service,
    readonly request: Request,
    /** Address of this world as the client sees it: "http://host/w/name". */
    readonly base: string,
    /** The path below the world, without the query. */
    readonly path: string,
    readonly params: Record<string, string>,
    readonly raw: Uint8Array,
    readonly session: Session | undefined,
  ) {
    this.query = new URL(request.url).searchParams;
  }

  get world(): World {
    return this.service.world;
  }
  get clock(): Clock {
    return this.service.clock;
  }

  /** Id of the signed-in user. */
  get me(): string {
    if (!this.session) throw new HttpError(401, '请先登录');
    return this.session.user_id;
  }

  /** The JSON body, or the fields of a form. */
  get body(): Record<string, unknown> {
    return readBody(this.raw, this.request.headers.get('content-type') ?? '');
  }

  /** A trimmed text field of the body, '' when absent. */
  text(name: string): string {
    const value = this.body[name];
    return typeof value === 'string' ? value.trim() : typeof value === 'number' ? String(value) : '';
  }

  /** A list from the body, or a comma-separated one from the query. */
  list(name: string): string[] {
    const value = this.body[name] ?? this.query.get(name)?.split(',');
    return Array.isArray(value) ? value.map(String).filter(Boolean) : [];
  }

  flag(name: string): boolean {
    const value = this.body[name] ?? this.query.get(name);
    return value === true || value === 1 || value === 'true' || value === '1';
  }

  number(name: string, fallback: number): number {
    const value = Number(this.query.get(name) ?? this.body[name] ?? Number.NaN);
    return Number.isFinite(value) ? value : fallback;
  }

  /** The files and text fields of a multipart request. */
  async form(): Promise<{ files: File[]; texts: (name: string) => string[] }> {
    const type = this.request.headers.get('content-type') ?? '';
    if (!type.includes('multipart/')) throw new HttpError(400, '请选择文件');
    const response = new Response(this.raw as Uint8Array<ArrayBuffer>, { headers: { 'content-type': type } });
    const form = await response.formData();
    return {
      files: [...form.values()].filter((value) => typeof value !== 'string'),
      texts: (name) => form.getAll(name).filter((value) => typeof value === 'string'),
    };
  }
}

function readBody(raw: Uint8Array, type: string): Record<string, unknown> {
  if (!raw.length) return {};
  const text = new TextDecoder().decode(raw);
  if (type.includes('x-www-form-urlencoded')) return Object.fromEntries(new URLSearchParams(text));
  if (type.includes('multipart/')) return {};
  try {
    const value: unknown = JSON.parse(text);
    return value && typeof value === 'object' ? (value as Record<string, unknown>) : {};
  } catch {
    throw new HttpError(400, '请求格式不正确');
  }
}
