import { created, Refusal } from './answers';
import type { Call } from './call';
import type { Routes } from './router';
import type { Part } from './world';

export interface Page<T> {
  items: T[];
  total: number;
  page: number;
  page_size: number;
}

/** The page that the query asks for; reads `page` with `page_size` or `pageSize`, or `offset` with `limit`. */
export function pageOf<T>(call: Call, all: readonly T[], size = 20, most = Infinity): Page<T> {
  const wanted = call.number('page_size', call.number('pageSize', call.number('limit', size)));
  const page_size = Math.min(most, Math.max(1, wanted));
  const page = Math.max(1, call.number('page', 1));
  const from = Math.max(0, call.number('offset', (page - 1) * page_size));
  return { items: all.slice(from, from + page_size), total: all.length, page, page_size };
}

/** The envelope with the records in `data` and the paging figures beside it. */
export function pagedData<T>(call: Call, all: readonly T[], size?: number, most?: number) {
  const { items, page_size, ...figures } = pageOf(call, all, size, most);
  return { data: items, ...figures, page_size, pageSize: page_size };
}

/** Newest first by a field that holds a time. */
export const newestBy =
  <T>(field: keyof T) =>
  (a: T, b: T): number =>
    String(b[field] ?? '').localeCompare(String(a[field] ?? ''));

/** The record with this id, or a 404 with the given text. */
export function found<T extends { id: unknown }>(records: readonly T[], id: unknown, text = '内容不存在'): T {
  const record = records.find((candidate) => String(candidate.id) === String(id));
  if (!record) throw new Refusal(404, text);
  return record;
}

export function remove<T>(records: T[], which: (record: T) => boolean): number {
  let removed = 0;
  for (let index = records.length - 1; index >= 0; index -= 1) {
    if (which(records[index] as T)) {
      records.splice(index, 1);
      removed += 1;
    }
  }
  return removed;
}

type Deed = 'list' | 'read' | 'create' | 'change' | 'delete';

interface ResourceOptions<T> {
  records: Part<T[]>;
  /** The records that the caller may see and change; by default those with the caller's `user_id`. */
  visible?(record: T, call: Call): boolean;
  order?(a: T, b: T): number;
  /** The visible records that the list shows, when it does not show them all. */
  listed?(record: T): boolean;
  /** What leaves the service, for fields that are computed on reading. */
  show?(record: T, call: Call): unknown;
  /** A new record from the body; without it nothing can be created. */
  create?(call: Call): T;
  /** Fields that a PATCH may change. */
  changes?: (keyof T & string)[];
  only?: Deed[];
  pageSize?: number;
  missing?: string;
}

/** Routes of a plain list: GET and POST on the path; GET, PATCH and DELETE on `path/:id`. */
export function resource<T extends { id: number | string }>(
  on: Routes,
  path: string,
  options: ResourceOptions<T>,
): void {
  const { records, order, create, changes, only, pageSize, missing } = options;
  const visible =
    options.visible ?? ((record: T, call: Call) => (record as { user_id?: unknown }).user_id === call.me);
  const show = options.show ?? ((record: T) => record);
  const mine = (call: Call) => call.world.get(records).filter((record) => visible(record, call));
  const one = (call: Call) => found(mine(call), call.params['id'], missing);
  const can = (deed: Deed) => !only || only.includes(deed);

  if (can('list'))
    on.get(path, (call) => {
      const listed = mine(call).filter((record) => options.listed?.(record) ?? true);
      const all = order ? listed.toSorted(order) : listed;
      const page = pagedData(call, all, pageSize);
      return { ...page, data: page.data.map((record) => show(record, call)) };
    });
  if (can('read')) on.get(`${path}/:id`, (call) => ({ data: show(one(call), call) }));
  if (create && can('create'))
    on.post(path, (call) => {
      const record = create(call);
      call.world.get(records).push(record);
      return created({ data: show(record, call) });
    });
  if (changes && can('change'))
    on.patch(`${path}/:id`, (call) => {
      const record = one(call);
      for (const name of changes) {
        if (name in call.body) record[name] = call.body[name] as T[typeof name];
      }
      if ('updated_at' in record) Object.assign(record, { updated_at: call.world.time() });
      return { data: show(record, call) };
    });
  if (can('delete'))
    on.delete(`${path}/:id`, (call) => {
      const record = one(call);
      remove(call.world.get(records), (other) => other === record);
      return { data: { id: record.id } };
    });
}
