const parts = (version: string): number[] =>
  version.split('.').map((part) => Number(/^\d+/.exec(part)?.[0] ?? 0));

/** Returns 1 if the first version is greater, -1 if the second is, otherwise 0. "1.5" equals "1.5.0". */
export function compareVersions(one: string, other: string): 1 | -1 | 0 {
  const [left, right] = [parts(one), parts(other)];
  for (let at = 0; at < Math.max(left.length, right.length); at += 1) {
    const difference = (left[at] ?? 0) - (right[at] ?? 0);
    if (difference) return difference > 0 ? 1 : -1;
  }
  return 0;
}
