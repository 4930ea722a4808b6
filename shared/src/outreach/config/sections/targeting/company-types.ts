import type { ProspectCompany } from '@/prospects/data/company';
import { chineseCollator, type FilterOption } from '@/prospects/data/countries';

/** A company's types are stored in one text: "Importer/Distributor". */
const COMPANY_TYPE_SEPARATORS = /[/\\、，,;；|｜+＋·・&＆]+/;
/** A single letter is part of unrelated types, too. */
const MIN_CONTAINMENT_LENGTH = 2;

/** Collects the distinct company types. Drops longer names for the same type, such as "LED importer" beside "importer". */
export function collectCompanyTypeOptions(companies: readonly ProspectCompany[]): FilterOption[] {
  const types = new Map<string, string>();
  for (const { prospect_type } of companies)
    for (const piece of (prospect_type ?? '').split(COMPANY_TYPE_SEPARATORS)) {
      const type = piece.trim();
      if (type && !types.has(type.toLowerCase())) types.set(type.toLowerCase(), type);
    }
  const keys = [...types.keys()];
  const containsOtherType = (key: string) =>
    keys.some((other) => other !== key && other.length >= MIN_CONTAINMENT_LENGTH && key.includes(other));
  return [...types]
    .filter(([key]) => !containsOtherType(key))
    .map(([, type]) => ({ value: type, label: type }))
    .toSorted((a, b) => chineseCollator.compare(a.label, b.label));
}
