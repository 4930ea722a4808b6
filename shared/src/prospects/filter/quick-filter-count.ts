import type { ProspectCompany } from '../data/company';
import type { ProspectTag } from '../data/tag';
import { applyProspectAdvancedFilter } from './apply';
import { apiFilterCriteriaToFrontend } from './criteria';

/** Counts the companies that match a saved filter; an empty one matches all. */
export const countCompaniesForQuickFilterTag = (
  companies: readonly ProspectCompany[],
  { filter_criteria }: ProspectTag,
): number => applyProspectAdvancedFilter(companies, apiFilterCriteriaToFrontend(filter_criteria)).length;
