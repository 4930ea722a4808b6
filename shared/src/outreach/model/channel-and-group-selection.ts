import type { ProspectSeaGroup } from '@/prospects/data/sea-group';

/** Only email and LinkedIn can be added; the result always has this order. */
export function toggleChannel(selected: readonly string[], channel: string): string[] {
  if (selected.includes(channel)) return selected.filter((other) => other !== channel);
  return ['email', 'linkedin'].filter((option) => option === channel || selected.includes(option));
}

/** Removes deleted groups from the selection; selects the default group if none is left. Null: no change needed. */
export function repairSeaGroups(
  groups: readonly ProspectSeaGroup[],
  selected: readonly number[],
): number[] | null {
  const existing = selected.filter((id) => groups.some((group) => group.id === id));
  if (existing.length) return existing.length === selected.length ? null : existing;
  const fallback = groups.find((group) => group.is_default) ?? groups[0];
  return fallback ? [fallback.id] : null;
}

/** The number of companies in the selected groups; null if no group has a count. */
export function countSeaGroups(
  groups: readonly ProspectSeaGroup[],
  selected: readonly number[],
): number | null {
  const counts = groups
    .filter(({ id }) => selected.includes(id))
    .map(({ member_count }) => member_count)
    .filter((count) => typeof count === 'number');
  return counts.length ? counts.reduce((sum, count) => sum + count, 0) : null;
}
