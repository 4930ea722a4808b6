const parts = (version: string): number[] =>
  version.split('.').map((part) => Number(/^\d+/.exec(part)?.[0] ?? 0));

/** 1 when the first version is the greater one, -1 when the second is, 0 when neither. "1.5" equals "1.5.0". */
export function compareVersions(one: string, other: string): 1 | -1 | 0 {
  const [left, right] = [parts(one), parts(other)];
  for (let at = 0; at < Math.max(left.length, right.length); at += 1) {
    const difference = (left[at] ?? 0) - (right[at] ?? 0);
    if (difference) return difference > 0 ? 1 : -1;
  }
  return 0;
}
