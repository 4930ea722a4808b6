import { frontendFilterCriteriaToApi } from './criteria';
import { activeConditions, type ProspectAdvancedFilter } from './model';

/** Lists the conditions that cannot be saved; undefined if there are none. */
export function unsavableConditionsNote(filter: ProspectAdvancedFilter): string | undefined {
  const unsavable = activeConditions(filter).flatMap(({ condition }) =>
    condition.saved ? [] : condition.title,
  );
  if (!unsavable.length) return undefined;
  const hasOthers = Object.keys(frontendFilterCriteriaToApi(filter)).length > 0;
  const rest = hasOthers ? '其余条件会保存。' : '请再选择其他条件。';
  return `快捷筛选不能保存「${unsavable.join('」和「')}」，${rest}`;
}
