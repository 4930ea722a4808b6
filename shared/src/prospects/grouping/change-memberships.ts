import type { ProspectCompany } from '../data/company';

interface Labelled {
  tags?: ProspectCompany['tags'];
  sea_groups?: ProspectCompany['sea_groups'];
}

/**
 * Changes one tag or group on every company that has it, or takes it away with null. Whatever has it not stays the very
 * same.
 */
export function changeOnCompanies<Field extends keyof Labelled>(
  companies: readonly ProspectCompany[],
  field: Field,
  id: number,
  change: Partial<NonNullable<Labelled[Field]>[number]> | null,
): readonly ProspectCompany[] {
  let hasChanged = false;
  const next = companies.map((company) => {
    const labels = company[field];
    if (!labels?.some((label) => label.id === id)) return company;
    hasChanged = true;
    return {
      ...company,
      [field]: labels.flatMap((label) =>
        label.id !== id ? [label] : change ? [{ ...label, ...change }] : [],
      ),
    };
  });
  return hasChanged ? next : companies;
}
