import type { ProspectCompany } from '../../data/company';

type Companies = readonly ProspectCompany[];

/** A label is a tag or a group. `change` is null if it was deleted. */
interface LabelChange {
  field: 'tags' | 'sea_groups';
  id: number;
  change: { name?: string; sort_order?: number | null; color?: string | null } | null;
}

/** Updates the companies with the tag or group; all others, and lists without it, stay unchanged. */
export function updateLabel(companies: Companies, { field, id, change }: LabelChange): Companies {
  let hasChanged = false;
  const next = companies.map((company) => {
    const labels = company[field];
    if (!labels?.some((label) => label.id === id)) return company;
    hasChanged = true;
    const updatedLabels = change
      ? labels.map((label) => (label.id === id ? { ...label, ...change } : label))
      : labels.filter((label) => label.id !== id);
    return { ...company, [field]: updatedLabels };
  });
  return hasChanged ? next : companies;
}
