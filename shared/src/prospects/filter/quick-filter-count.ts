import type { ProspectCompany } from '../data/company';
import type { ProspectTag } from '../data/tag';
import { applyProspectAdvancedFilter } from './apply';
import { apiFilterCriteriaToFrontend } from './criteria';

/** How many companies a saved filter keeps; all of them when it is empty. */
export const countCompaniesForQuickFilterTag = (
  companies: readonly ProspectCompany[],
  { filter_criteria }: ProspectTag,
): number => applyProspectAdvancedFilter(companies, apiFilterCriteriaToFrontend(filter_criteria)).length;
