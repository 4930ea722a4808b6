import type { ProspectCompany } from '../data/company';
import { chinese } from '../data/countries';
import { QUICK_FILTER, type ProspectTag } from '../data/tag';

/** The system's own tags have a colour; all others are the users'. */
export const isSystemTag = ({ color }: Pick<ProspectTag, 'color'>): boolean => !!color?.trim();

/** A saved filter. It stands among the tags but never on a company. */
export const isQuickFilterTag = ({ tag_type, filter_criteria }: ProspectTag): boolean =>
  tag_type === QUICK_FILTER || (filter_criteria ?? null) !== null;

export const filterCompanyAssignableTags = (tags: readonly ProspectTag[]): ProspectTag[] =>
  tags.filter((tag) => !isQuickFilterTag(tag));

export const partitionTags = (tags: readonly ProspectTag[]) => ({
  systemTags: tags.filter(isSystemTag),
  customTags: tags.filter((tag) => !isSystemTag(tag)),
});

export const bySortOrderThenName = (a: ProspectTag, b: ProspectTag): number =>
  (a.sort_order ?? Number.MAX_SAFE_INTEGER) - (b.sort_order ?? Number.MAX_SAFE_INTEGER) ||
  chinese.compare(a.name, b.name);

export function sortTagsForDisplay(tags: readonly ProspectTag[]): ProspectTag[] {
  const { systemTags, customTags } = partitionTags(tags);
  return [...systemTags.toSorted(bySortOrderThenName), ...customTags.toSorted(bySortOrderThenName)];
}

/** Reads three, six or eight hexadecimal digits, with or without "#"; their own alpha is left out. */
export function hexColorToRgba(color: string, alpha: number): string | undefined {
  const digits = color.trim().replace(/^#/, '');
  const six =
    digits.length === 3 ? digits.replace(/./g, '$&$&') : digits.length === 8 ? digits.slice(0, 6) : digits;
  if (!/^[\da-f]{6}$/i.test(six)) return undefined;
  const parts = [0, 2, 4].map((at) => Number.parseInt(six.slice(at, at + 2), 16));
  return `rgba(${[...parts, alpha].join(',')})`;
}

interface TagPillAppearance {
  backgroundColor: string;
  color: string;
}

export function getTagPillAppearance(
  { color }: Pick<ProspectTag, 'color'>,
  theme = { BG_3: 'var(--c-bg-3)', TEXT_1: 'var(--c-text-1)' },
): TagPillAppearance {
  const own = color?.trim() ?? '';
  const backgroundColor = hexColorToRgba(own, 0.1);
  if (!backgroundColor) return { backgroundColor: theme.BG_3, color: theme.TEXT_1 };
  return { backgroundColor, color: own.startsWith('#') ? own : `#${own}` };
}

/** Companies by each tag that they carry, counted in one pass. */
export function countCompaniesByTag(companies: readonly ProspectCompany[]): ReadonlyMap<number, number> {
  const counts = new Map<number, number>();
  for (const { tags } of companies)
    for (const id of new Set(tags?.map((tag) => tag.id))) counts.set(id, (counts.get(id) ?? 0) + 1);
  return counts;
}

const carries =
  (tagId: number) =>
  ({ tags }: ProspectCompany): boolean =>
    !!tags?.some(({ id }) => id === tagId);

export const countCompaniesByTagId = (companies: readonly ProspectCompany[], tagId: number): number =>
  companies.filter(carries(tagId)).length;

/** Without a tag: all companies. */
export const filterCompaniesByTagId = (
  companies: readonly ProspectCompany[],
  tagId: number | null | undefined,
): readonly ProspectCompany[] =>
  (tagId ?? null) === null ? companies : companies.filter(carries(tagId ?? 0));
