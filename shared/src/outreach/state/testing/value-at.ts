import { isRecord } from '@/platform/is-record';

/** Returns the value at a path such as "prompt_slots.email.signature". */
export const valueAt = (value: unknown, path: string): unknown =>
  path
    .split('.')
    .reduce<unknown>((inner, name) => (inner as Record<string, unknown> | undefined)?.[name], value);

/** Returns a copy with another value at the path. */
export function withValueAt(value: unknown, path: string, next: unknown): Record<string, unknown> {
  const [name = '', ...rest] = path.split('.');
  const inner = rest.length ? withValueAt(valueAt(value, name), rest.join('.'), next) : next;
  if (Array.isArray(value)) return value.with(Number(name), inner) as never;
  return { ...(isRecord(value) ? value : {}), [name]: inner };
}
