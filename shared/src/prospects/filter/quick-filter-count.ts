import type { ProspectCompany } from '../data/company';
import type { ProspectTag } from '../data/tag';
import { applyProspectAdvancedFilter } from './apply';
import { apiFilterCriteriaToFrontend } from './criteria';
import { withoutDeleted } from './without-deleted';

/** How many companies a saved filter keeps; all of them when it is empty. */
export const countCompaniesForQuickFilterTag = (
  companies: readonly ProspectCompany[],
  { filter_criteria }: ProspectTag,
  ...known: [tags: readonly { id: number }[], groups: readonly { id: number }[]]
): number => {
  const filter = withoutDeleted(apiFilterCriteriaToFrontend(filter_criteria), ...known);
  return applyProspectAdvancedFilter(companies, filter).length;
};
