import { frontendFilterCriteriaToApi } from './criteria';
import type { ProspectAdvancedFilter } from './model';

/** Removes the conditions that cannot be saved. */

export const withoutUnsavable = (filter: ProspectAdvancedFilter): ProspectAdvancedFilter => ({
  ...filter,
  employeeSizes: [],
  hasVerifiedEmail: false,
});

const hasSavableConditions = (filter: ProspectAdvancedFilter): boolean =>
  Object.keys(frontendFilterCriteriaToApi(filter)).length > 0;

/** Lists the conditions that cannot be saved; undefined if there are none. */
export function unsavableConditionsNote(filter: ProspectAdvancedFilter): string | undefined {
  const unsavable = [
    filter.employeeSizes.length > 0 && '企业规模',
    filter.hasVerifiedEmail && '有已验证邮箱',
  ].filter(Boolean);
  if (!unsavable.length) return undefined;
  const rest = hasSavableConditions(filter) ? '其余条件会保存。' : '请再选择其他条件。';
  return `快捷筛选不能保存「${unsavable.join('」和「')}」，${rest}`;
}
