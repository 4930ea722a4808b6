import { createdResponse, HttpError } from './responses';
import type { Call } from './call';
import type { Routes } from './router';
import type { DataDefinition } from './world';

export interface Page<T> {
  items: T[];
  total: number;
  page: number;
  page_size: number;
}

/** The requested page; reads `page` with `page_size` or `pageSize`, or `offset` with `limit`. */
export function pageOf<T>(call: Call, all: readonly T[], size = 20, max = Infinity): Page<T> {
  const requested = call.number('page_size', call.number('pageSize', call.number('limit', size)));
  const page_size = Math.min(max, Math.max(1, requested));
  const page = Math.max(1, call.number('page', 1));
  const from = Math.max(0, call.number('offset', (page - 1) * page_size));
  return { items: all.slice(from, from + page_size), total: all.length, page, page_size };
}

/** The envelope with the records in `data` and the paging fields beside it. */
export function pagedData<T>(call: Call, all: readonly T[], size?: number, most?: number) {
  const { items, page_size, ...figures } = pageOf(call, all, size, most);
  return { data: items, ...figures, page_size, pageSize: page_size };
}

/** Compares by a field that holds a time, newest first. */
export const newestBy =
  <T>(field: keyof T) =>
  (a: T, b: T): number =>
    String(b[field] ?? '').localeCompare(String(a[field] ?? ''));

/** Finds the first record for which the test is true, or throws a 404 with the given text. */
export function firstOr404<T>(records: readonly T[], test: (record: T) => boolean, text: string): T {
  const record = records.find(test);
  if (!record) throw new HttpError(404, text);
  return record;
}

/** Finds the record with this id, or throws a 404 with the given text. */
export const findOr404 = <T extends { id: unknown }>(
  records: readonly T[],
  id: unknown,
  text = '内容不存在',
): T => firstOr404(records, (record) => String(record.id) === String(id), text);

export function remove<T>(records: T[], which: (record: T) => boolean): number {
  const { length } = records;
  const kept = records.filter((record) => !which(record));
  records.splice(0, length, ...kept);
  return length - kept.length;
}

interface ResourceOptions<T> {
  records: DataDefinition<T[]>;
  /** Records that the caller may see and change; by default those with the caller's `user_id`. */
  isVisible?(record: T, call: Call): boolean;
  order?(a: T, b: T): number;
  /** Filters the visible records for the list. */
  listed?(record: T): boolean;
  /** Converts a record for the response, for fields that are computed on reading. */
  toBody?(record: T, call: Call): unknown;
  /** Creates a record from the body. If omitted, there is no POST route. */
  create?(call: Call): T;
  /** Fields that a PATCH may change. */
  changes?: (keyof T & string)[];
  pageSize?: number;
  notFoundText?: string;
}

/** Adds the routes of a plain list: GET and POST on the path; GET, PATCH and DELETE on `path/:id`. */
export function resource<T extends { id: number | string }>(
  on: Routes,
  path: string,
  options: ResourceOptions<T>,
): void {
  const { records, order, create, changes, pageSize, notFoundText } = options;
  const visible =
    options.isVisible ?? ((record: T, call: Call) => (record as { user_id?: unknown }).user_id === call.me);
  const toBody = options.toBody ?? ((record: T) => record);
  const visibleRecords = (call: Call) => call.world.get(records).filter((record) => visible(record, call));
  const findOwn = (call: Call) => findOr404(visibleRecords(call), call.params['id'], notFoundText);

  on.get(path, (call) => {
    const listed = visibleRecords(call).filter((record) => options.listed?.(record) ?? true);
    const all = order ? listed.toSorted(order) : listed;
    const page = pagedData(call, all, pageSize);
    return { ...page, data: page.data.map((record) => toBody(record, call)) };
  });
  on.get(`${path}/:id`, (call) => ({ data: toBody(findOwn(call), call) }));
  if (create)
    on.post(path, (call) => {
      const record = create(call);
      call.world.get(records).push(record);
      return createdResponse({ data: toBody(record, call) });
    });
  if (changes)
    on.patch(`${path}/:id`, (call) => {
      const record = findOwn(call);
      for (const name of changes) {
        if (name in call.body) record[name] = call.body[name] as T[typeof name];
      }
      if ('updated_at' in record) Object.assign(record, { updated_at: call.world.time() });
      return { data: toBody(record, call) };
    });
  on.delete(`${path}/:id`, (call) => {
    const record = findOwn(call);
    remove(call.world.get(records), (other) => other === record);
    return { data: { id: record.id } };
  });
}
