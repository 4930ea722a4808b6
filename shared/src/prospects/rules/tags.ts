import type { ProspectCompany } from '../data/company';
import { chineseCollator } from '../data/countries';
import { QUICK_FILTER, type ProspectTag } from '../data/tag';

/** Only system tags have a colour. */
export const isSystemTag = ({ color }: Pick<ProspectTag, 'color'>): boolean => !!color?.trim();

/** Whether a tag is a saved filter. These are stored with the tags but never assigned to companies. */
export const isQuickFilterTag = ({ tag_type, filter_criteria }: ProspectTag): boolean =>
  tag_type === QUICK_FILTER || (filter_criteria ?? null) !== null;

export const filterCompanyAssignableTags = (tags: readonly ProspectTag[]): ProspectTag[] =>
  tags.filter((tag) => !isQuickFilterTag(tag));

export const partitionTags = (tags: readonly ProspectTag[]) => ({
  systemTags: tags.filter(isSystemTag),
  customTags: tags.filter((tag) => !isSystemTag(tag)),
});

const bySortOrderThenName = (a: ProspectTag, b: ProspectTag): number =>
  (a.sort_order ?? Number.MAX_SAFE_INTEGER) - (b.sort_order ?? Number.MAX_SAFE_INTEGER) ||
  chineseCollator.compare(a.name, b.name);

export function sortTagsForDisplay(tags: readonly ProspectTag[]): ProspectTag[] {
  const { systemTags, customTags } = partitionTags(tags);
  return [...systemTags.toSorted(bySortOrderThenName), ...customTags.toSorted(bySortOrderThenName)];
}

/** Accepts three, six or eight hexadecimal digits, with or without "#"; ignores their own alpha. */
export function hexColorToRgba(color: string, alpha: number): string | undefined {
  const digits = color.trim().replace(/^#/, '');
  const hex =
    digits.length === 3 ? digits.replace(/./g, '$&$&') : digits.length === 8 ? digits.slice(0, 6) : digits;
  if (!/^[\da-f]{6}$/i.test(hex)) return undefined;
  const parts = [0, 2, 4].map((start) => Number.parseInt(hex.slice(start, start + 2), 16));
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
  const tagColor = color?.trim() ?? '';
  const backgroundColor = hexColorToRgba(tagColor, 0.1);
  if (!backgroundColor) return { backgroundColor: theme.BG_3, color: theme.TEXT_1 };
  return { backgroundColor, color: tagColor.startsWith('#') ? tagColor : `#${tagColor}` };
}

/** Counts companies by tag id in one pass. */
export function countCompaniesByTag(companies: readonly ProspectCompany[]): ReadonlyMap<number, number> {
  const counts = new Map<number, number>();
  for (const { tags } of companies)
    for (const id of new Set(tags?.map((tag) => tag.id))) counts.set(id, (counts.get(id) ?? 0) + 1);
  return counts;
}

/** Returns all companies if there is no tag. */
export const filterCompaniesByTagId = (
  companies: readonly ProspectCompany[],
  tagId: number | null,
): readonly ProspectCompany[] =>
  tagId === null ? companies : companies.filter(({ tags }) => tags?.some(({ id }) => id === tagId));
