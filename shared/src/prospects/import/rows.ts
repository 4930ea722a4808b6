import { normalizeForSearch } from '@/platform/normalize-for-search';
import { listOrEmpty, textOrEmpty } from '@/platform/read-value';
import { getCountryDisplayName } from '../data/countries';
import type { ProspectImportCompany } from '../data/import-job';

/** Rows are identified by their index in the upload, so that a search changes neither selection nor expanded rows. */

type Companies = readonly ProspectImportCompany[];

/** Cells can contain numbers, such as phones; the company itself must stay unchanged. */
export const valueOrDash = (value: unknown): string => textOrEmpty(value).trim() || '-';
export const arrayOrDash = (values: readonly unknown[] | null | undefined): string =>
  listOrEmpty(values)
    .map((value) => textOrEmpty(value).trim())
    .filter(Boolean)
    .join('、') || '-';

export const getProspectImportCompanyMeta = ({
  country_code,
  industry,
  employees,
}: ProspectImportCompany): string =>
  [country_code, industry, employees].map(textOrEmpty).filter(Boolean).join(' · ') || '-';
export const getProspectImportCompanyDomain = ({ domain, website_url }: ProspectImportCompany): string =>
  textOrEmpty(domain).trim() || valueOrDash(website_url);

export const getProspectImportContactCount = ({ key_contacts }: ProspectImportCompany): number =>
  listOrEmpty(key_contacts).length;

type ImportRowState = 'imported' | 'skipped' | 'selectable';
/** Whether a company was handled by an earlier import of the upload, or can be selected. */
export function importRowState({ imported, skipped }: ProspectImportCompany): ImportRowState {
  if (imported) return 'imported';
  return skipped ? 'skipped' : 'selectable';
}
const BADGES = { imported: '已导入', skipped: '已跳过', selectable: undefined };
export const importRowBadgeLabel = (state: ImportRowState): string | undefined => BADGES[state];

const isSelectable = (company: ProspectImportCompany | undefined): boolean =>
  company !== undefined && importRowState(company) === 'selectable';
export const importProcessedCount = (companies: Companies): number =>
  companies.filter((company) => !isSelectable(company)).length;

const SEARCHED = ['display_name', 'domain', 'website_url', 'industry', 'location', 'country_code'] as const;

/** Returns the indexes of the companies that contain the text; also searches country names. */
export function filterProspectImportCompanies(companies: Companies, query: string): number[] {
  const needle = normalizeForSearch(query);
  const indexes = [...companies.keys()];
  if (!needle) return indexes;
  return indexes.filter((index) => {
    const company = companies[index];
    const texts = SEARCHED.map((field) => textOrEmpty(company?.[field]));
    const country = getCountryDisplayName(textOrEmpty(company?.country_code));
    return [...texts, country].some((text) => normalizeForSearch(text).includes(needle));
  });
}

export const selectableIndexes = (companies: Companies, indexes: readonly number[]): number[] =>
  indexes.filter((index) => isSelectable(companies[index]));

/** Whether there are selectable rows and all are selected. */
export const areAllSelected = (selectable: readonly number[], selected: ReadonlySet<number>): boolean =>
  selectable.length > 0 && selectable.every((index) => selected.has(index));

/** Selects all of these, or none if all are selected; others stay unchanged. */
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
