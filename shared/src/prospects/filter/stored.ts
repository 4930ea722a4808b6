import { frontendFilterCriteriaToApi } from './criteria';
import type { ProspectAdvancedFilter } from './model';

/** What is left of a filter once it is saved. */

export const asStored = (filter: ProspectAdvancedFilter): ProspectAdvancedFilter => ({
  ...filter,
  employeeSizes: [],
  hasVerifiedEmail: false,
});

export const hasStoredConditions = (filter: ProspectAdvancedFilter): boolean =>
  Object.keys(frontendFilterCriteriaToApi(filter)).length > 0;

/** Says which conditions cannot be saved; nothing when all can. */
export function lostConditionsNote(filter: ProspectAdvancedFilter): string | undefined {
  const lost = [
    filter.employeeSizes.length > 0 && '企业规模',
    filter.hasVerifiedEmail && '有已验证邮箱',
  ].filter(Boolean);
  if (!lost.length) return undefined;
  const rest = hasStoredConditions(filter) ? '其余条件会保存。' : '请再选择其他条件。';
  return `快捷筛选不能保存「${lost.join('」和「')}」，${rest}`;
}
