export type Priority = 'p1' | 'p2' | 'p3';

const PRIORITIES: readonly string[] = ['p1', 'p2', 'p3'];

/** How closely a company is followed; nothing for any other word. */
export function normalizePriority(priority: string | null | undefined): Priority | undefined {
  const word = priority?.trim().toLowerCase() ?? '';
  return PRIORITIES.includes(word) ? (word as Priority) : undefined;
}

/** 1 for the most important; 4 for companies without a priority. */
export const getPriorityRank = (priority: string | null | undefined): number =>
  PRIORITIES.indexOf(normalizePriority(priority) ?? '') + 1 || PRIORITIES.length + 1;
