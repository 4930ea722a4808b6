const parts = (version: string): number[] =>
  version.split('.').map((part) => Number(/^\d+/.exec(part)?.[0] ?? 0));

/** Returns 1 if the first version is greater, -1 if the second is, otherwise 0. "1.5" equals "1.5.0". */
export function compareVersions(one: string, other: string): 1 | -1 | 0 {
  const [left, right] = [parts(one), parts(other)];
  for (let index = 0; index < Math.max(left.length, right.length); index += 1) {
    const difference = (left[index] ?? 0) - (right[index] ?? 0);
    if (difference) return difference > 0 ? 1 : -1;
  }
  return 0;
}
