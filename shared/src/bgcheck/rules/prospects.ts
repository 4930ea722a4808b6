import type { ProspectCompany } from '@/prospects/data/company';

/** The state of a prospect's background check. */
export type ProspectBackground = 'active' | 'checked' | 'unchecked';

export function classifyProspectBackground(
  company: Pick<ProspectCompany, 'background_check_in_progress' | 'has_background_check'>,
): ProspectBackground {
  if (company.background_check_in_progress === true) return 'active';
  return company.has_background_check === true ? 'checked' : 'unchecked';
}

export function countProspectBackgrounds(
  companies: readonly Parameters<typeof classifyProspectBackground>[0][],
): Record<ProspectBackground | 'all', number> {
  const counts = { active: 0, checked: 0, unchecked: 0, all: companies.length };
  for (const company of companies) counts[classifyProspectBackground(company)] += 1;
  return counts;
}
