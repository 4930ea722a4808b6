import { searchable } from '@/platform/searchable';
import { listOf, textOf } from '@/platform/text-of';
import type { ProspectImportCompany } from '../data/import-job';

/** The companies of an upload by their place in it: a search changes neither what is ticked nor what is open. */

type Companies = readonly ProspectImportCompany[];

/** Cells can hold numbers, such as phones, and the company has to stay as it came. */
export const valueOrDash = (value: unknown): string => textOf(value).trim() || '-';
export const arrayOrDash = (values: readonly unknown[] | null | undefined): string =>
  listOf(values)
    .map((value) => textOf(value).trim())
    .filter(Boolean)
    .join('、') || '-';

export const metaOf = ({ country_code, industry, employees }: ProspectImportCompany): string =>
  [country_code, industry, employees].map(textOf).filter(Boolean).join(' · ') || '-';
export const domainOf = ({ domain, website_url }: ProspectImportCompany): string =>
  textOf(domain).trim() || valueOrDash(website_url);

/** What an earlier import of the same upload made of a company; nothing for one that can be chosen. */
export function importRowBadgeLabel({ imported, skipped }: ProspectImportCompany): string | undefined {
  if (imported) return '已导入';
  return skipped ? '已跳过' : undefined;
}
const isSelectable = (company: ProspectImportCompany | undefined): boolean =>
  company !== undefined && importRowBadgeLabel(company) === undefined;

const SEARCHED = ['display_name', 'domain', 'website_url', 'industry', 'location', 'country_code'] as const;

/** The indexes of the companies in which a text occurs. */
export function filterProspectImportCompanies(companies: Companies, query: string): number[] {
  const wanted = searchable(query);
  const indexes = [...companies.keys()];
  if (!wanted) return indexes;
  return indexes.filter((index) =>
    SEARCHED.some((field) => searchable(textOf(companies[index]?.[field])).includes(wanted)),
  );
}

export const selectableIndexes = (companies: Companies, indexes: readonly number[]): number[] =>
  indexes.filter((index) => isSelectable(companies[index]));

/** Whether there is something to tick among these, and all of it is ticked. */
export const areAllSelected = (selectable: readonly number[], selected: ReadonlySet<number>): boolean =>
  selectable.length > 0 && selectable.every((index) => selected.has(index));

/** Ticks all of these, or none when all were ticked; others stay as they are. */
export function toggleAll(selectable: readonly number[], selected: ReadonlySet<number>): Set<number> {
  const next = new Set(selected);
  const areAll = areAllSelected(selectable, selected);
  for (const index of selectable)
    if (areAll) next.delete(index);
    else next.add(index);
  return next;
}

export function toggleOne(index: number, selected: ReadonlySet<number>): Set<number> {
  const next = new Set(selected);
  if (!next.delete(index)) next.add(index);
  return next;
}
