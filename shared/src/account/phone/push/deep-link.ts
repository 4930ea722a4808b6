/** The fields in which the push service nests the sender's data, in search order. */
const NESTED = ['extras', 'n_extras', 'JMessageExtra', 'cn.jpush.android.EXTRA'] as const;
const MAX_DEPTH = 4;

const parsed = (text: string): unknown => {
  try {
    return JSON.parse(text) as unknown;
  } catch {
    return null;
  }
};

/** The path or web address that an opened notification leads to. */
export function extractDeepLinkFromExtras(value: unknown, depth = 0): string | null {
  if (depth > MAX_DEPTH || !value) return null;
  if (typeof value === 'string')
    return /^\s*[{[]/.test(value) ? extractDeepLinkFromExtras(parsed(value), depth + 1) : null;
  if (typeof value !== 'object') return null;
  const record = value as Record<string, unknown>;
  const link = record['deep_link'] ?? record['deepLink'];
  if (typeof link === 'string' && link.trim()) {
    const address = link.trim();
    return /^(\/|https?:\/\/)/.test(address) ? address : `/${address}`;
  }
  for (const name of NESTED) {
    const found = Object.hasOwn(record, name) ? extractDeepLinkFromExtras(record[name], depth + 1) : null;
    if (found) return found;
  }
  return null;
}
