import { activeConditions, type ProspectAdvancedFilter } from './model';

/** Suggests a name for a new saved filter, after its most telling condition that has a single value. */
export function buildQuickFilterTagDefaultName(filter: ProspectAdvancedFilter): string {
  const names = activeConditions(filter).flatMap(({ condition: { suggestedName }, value }) =>
    suggestedName ? [{ rank: suggestedName.rank, text: suggestedName.of(value) }] : [],
  );
  return names.toSorted((a, b) => a.rank - b.rank).find(({ text }) => text)?.text ?? '快捷筛选';
}
