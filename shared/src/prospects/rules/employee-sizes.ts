import type { ProspectCompany } from '../data/company';
import { chineseCollator, type FilterOption } from '../data/countries';

/** Options for the company sizes that occur, in their original wording. */
export const collectEmployeeSizeOptions = (
  companies: readonly Pick<ProspectCompany, 'employees'>[],
): FilterOption[] =>
  [...new Set(companies.map(({ employees }) => employees?.trim() ?? ''))]
    .filter(Boolean)
    .toSorted(chineseCollator.compare)
    .map((size) => ({ value: size, label: size }));
