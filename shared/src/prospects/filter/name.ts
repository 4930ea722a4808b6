import { activeConditions, type ProspectAdvancedFilter } from './model';

/**
 * Suggests a name for a new saved filter, after its most telling condition. Lists with several values are skipped.
 * Saved filters are stored as tags of the type `QUICK_FILTER`.
 */
export function buildQuickFilterTagDefaultName(filter: ProspectAdvancedFilter): string {
  const names = activeConditions(filter).flatMap(({ condition: { name }, value }) =>
    name ? [{ rank: name.rank, text: name.of(value, filter) }] : [],
  );
  return names.toSorted((a, b) => a.rank - b.rank).find(({ text }) => text)?.text ?? '快捷筛选';
}
