const PRIORITY_RANK = { p1: 1, p2: 2, p3: 3 };
const LAST_RANK = 4;
export type Priority = keyof typeof PRIORITY_RANK;

/** Returns undefined for unknown values. */
export function normalizePriority(priority: string | null | undefined): Priority | undefined {
  const word = priority?.trim().toLowerCase() ?? '';
  return Object.hasOwn(PRIORITY_RANK, word) ? (word as Priority) : undefined;
}

/** Returns 1 for the highest priority, and the last rank for companies without one. */
export function getPriorityRank(priority: string | null | undefined): number {
  const normalized = normalizePriority(priority);
  return normalized ? PRIORITY_RANK[normalized] : LAST_RANK;
}
