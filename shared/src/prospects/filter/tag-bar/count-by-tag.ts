import type { ProspectCompany } from '../../data/company';
import type { ProspectTag } from '../../data/tag';
import { countCompaniesByTag, isQuickFilterTag } from '../../rules/tags';
import { applyProspectAdvancedFilter } from '../apply';
import { apiFilterCriteriaToFrontend, isUnreadable } from '../criteria';
import type { ProspectTagCounts } from './props';

/** Counts the companies that match a saved filter; an empty one matches all. */
export const countCompaniesForQuickFilterTag = (
  companies: readonly ProspectCompany[],
  { filter_criteria }: ProspectTag,
): number =>
  isUnreadable(filter_criteria)
    ? 0
    : applyProspectAdvancedFilter(companies, apiFilterCriteriaToFrontend(filter_criteria)).length;

/** Counts companies by tag in one pass, plus one pass per saved filter. */
export function countByTag(
  companies: readonly ProspectCompany[],
  tags: readonly ProspectTag[],
): ProspectTagCounts {
  const byTagId = new Map(countCompaniesByTag(companies));
  for (const tag of tags.filter(isQuickFilterTag))
    byTagId.set(tag.id, countCompaniesForQuickFilterTag(companies, tag));
  return { all: companies.length, byTagId };
}
