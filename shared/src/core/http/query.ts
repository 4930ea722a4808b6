export type QueryValue = string | number | boolean | readonly (string | number)[];
/** Undefined values are not sent. */
export type Query = Record<string, QueryValue | undefined>;

/** Adds a query to a path. Lists become one parameter, joined by commas. */
export function withQuery(path: string, query: Query = {}): string {
  const parameters = new URLSearchParams();
  for (const [name, value] of Object.entries(query)) {
    if (value !== undefined) parameters.append(name, Array.isArray(value) ? value.join(',') : String(value));
  }
  if (parameters.size === 0) return path;
  return `${path}${path.includes('?') ? '&' : '?'}${parameters}`;
}
