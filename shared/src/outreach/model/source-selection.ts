import type { ProspectSeaGroup } from '@/prospects/data/sea-group';

/** Only mail and LinkedIn can be added, and always stand in this order. */
export function toggleChannel(selected: readonly string[], channel: string): string[] {
  if (selected.includes(channel)) return selected.filter((other) => other !== channel);
  return ['email', 'linkedin'].filter((known) => known === channel || selected.includes(known));
}

/**
 * The groups that an assistant without a valid choice follows; null: its choice stands. Groups may have been deleted since
 * it was saved.
 */
export function repairSeaGroups(
  groups: readonly ProspectSeaGroup[],
  selected: readonly number[],
): number[] | null {
  const left = selected.filter((id) => groups.some((group) => group.id === id));
  if (left.length) return left.length === selected.length ? null : left;
  const usual = groups.find((group) => group.is_default) ?? groups[0];
  return usual ? [usual.id] : null;
}

/** Null where none of the chosen groups has been counted. */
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
