import type { ProspectCompany } from '../../data/company';

/** Builds the entries of the list, from top to bottom. */

type Companies = readonly ProspectCompany[];
/**
 * In a chat, `current` has the companies found by the latest search and `past` those of earlier ones. Other lists have
 * `flat`, and `reference` for related companies, which match the search only partly.
 */
type SectionKey = 'flat' | 'current' | 'past' | 'reference';

interface CompanyEntry {
  type: 'company';
  /** A number for most entries, because lookups are faster in long lists. */
  key: string | number;
  company: ProspectCompany;
  /** Index within its section. */
  index: number;
  isLast: boolean;
  /** Its section is the last one. */
  isFinalSection: boolean;
  sectionKey: SectionKey;
}
interface SkeletonEntry {
  type: 'generating-skeleton';
  key: 'generating-skeleton';
  hasContentAbove: boolean;
  hasSectionBelow: boolean;
}
interface RelatedHeaderEntry {
  type: 'reference-header';
  key: 'reference-header';
  count: number;
  /** No company matches the search target exactly. */
  onlyReference: boolean;
}
type PlainType = 'round-header-current' | 'round-header-past' | 'past-pagination';
type PlainEntry = { [Type in PlainType]: { type: Type; key: Type } }[PlainType];
export type CompanyListEntry = CompanyEntry | SkeletonEntry | RelatedHeaderEntry | PlainEntry;

export interface Expanded {
  current: boolean;
  past: boolean;
  reference: boolean;
}

const ofCompanies = (
  companies: Companies,
  { sectionKey, isFinalSection }: Pick<CompanyEntry, 'sectionKey' | 'isFinalSection'>,
): CompanyEntry[] =>
  companies.map((company, index) => ({
    type: 'company',
    key: sectionKey === 'reference' ? `reference-${company.id}` : company.id,
    company,
    index,
    isLast: index === companies.length - 1,
    isFinalSection,
    sectionKey,
  }));

const skeleton = (neighbours: Pick<SkeletonEntry, 'hasContentAbove' | 'hasSectionBelow'>): SkeletonEntry => ({
  type: 'generating-skeleton',
  key: 'generating-skeleton',
  ...neighbours,
});

interface RoundSections {
  latest: Companies;
  past: Companies;
  /** The companies of the current page. */
  shownPast: Companies;
  expanded: Expanded;
  /** The chat is still finding companies. */
  isGenerating: boolean;
}

/** Entries of a chat card: the latest search round, then earlier ones in pages. */
export function buildRoundEntries({
  latest,
  past,
  shownPast,
  expanded,
  isGenerating,
}: RoundSections): CompanyListEntry[] {
  const showsPast = past.length > 0 && expanded.past;
  return [
    { type: 'round-header-current', key: 'round-header-current' },
    ...(expanded.current
      ? ofCompanies(latest, { sectionKey: 'current', isFinalSection: !showsPast && !isGenerating })
      : []),
    ...(isGenerating
      ? [
          skeleton({
            hasContentAbove: expanded.current && latest.length > 0,
            hasSectionBelow: past.length > 0,
          }),
        ]
      : []),
    ...(past.length ? [{ type: 'round-header-past', key: 'round-header-past' } as const] : []),
    ...(showsPast ? ofCompanies(shownPast, { sectionKey: 'past', isFinalSection: true }) : []),
    ...(showsPast && shownPast.length < past.length
      ? [{ type: 'past-pagination', key: 'past-pagination' } as const]
      : []),
  ];
}

interface FlatSections {
  /** The companies of the current page. */
  shown: Companies;
  mainCount: number;
  related: Companies;
  expanded: Expanded;
  isGenerating: boolean;
}

/** Entries of all other lists: the current page, followed by the related companies on every page. */
export const buildFlatEntries = ({
  shown,
  mainCount,
  related,
  expanded,
  isGenerating,
}: FlatSections): CompanyListEntry[] => [
  ...ofCompanies(shown, { sectionKey: 'flat', isFinalSection: !isGenerating }),
  ...(isGenerating ? [skeleton({ hasContentAbove: shown.length > 0, hasSectionBelow: false })] : []),
  ...(related.length
    ? [
        {
          type: 'reference-header',
          key: 'reference-header',
          count: related.length,
          onlyReference: mainCount === 0,
        } as const,
      ]
    : []),
  ...(expanded.reference ? ofCompanies(related, { sectionKey: 'reference', isFinalSection: true }) : []),
];

const PAST_ROUND_KEY_TOP_N = 10;

/** Identifies the earlier rounds by their newest companies; changes when a round is added. */
export function pastRoundKey(past: Companies): string {
  const newest = past
    .map(({ id }) => id)
    .toSorted((a, b) => b - a)
    .slice(0, PAST_ROUND_KEY_TOP_N);
  return past.length ? `${past.length}:${newest.join(',')}` : '';
}

const LIST_ROW_GAP_HALF = 6;
const DENSE_HALF_GAP = 2;
const SECTION_GAP = 12;

/** Returns the spacing above and below a row in px. */
export function rowSpace(
  { index, isLast, isFinalSection, sectionKey }: CompanyEntry,
  { isDense, isGenerating }: { isDense: boolean; isGenerating: boolean },
): { above: number; below: number } {
  const half = isDense ? DENSE_HALF_GAP : LIST_ROW_GAP_HALF;
  const hasRounds = sectionKey === 'current' || sectionKey === 'past';
  return {
    above: index === 0 && !hasRounds ? SECTION_GAP : half,
    below: isLast && isFinalSection && !isGenerating ? SECTION_GAP : half,
  };
}
