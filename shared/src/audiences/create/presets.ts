import { idOrText, listOf, record, recordWithoutNulls, text } from '@/core/http/read-record';
import { readUtc } from '@/platform/time';
import { monthAndDay } from '@/platform/time/digits';
import { splitValues } from '../rules/card';

/** An audience that the service proposes, drawn from the knowledge base. */
export interface AudiencePreset {
  id: string | number;
  title?: string | null;
  summary?: string | null;
  /** Why it fits. */
  reason?: string | null;
  priorityTier?: string | null;
  /** "primary" stands out. */
  priorityLevel?: string | null;
  countries?: string[] | null;
  /** Several in one text. */
  product?: string | null;
  companyTypes?: string[] | null;
  headcountRanges?: string[] | null;
  sellingPoints?: string | null;
  extraDescription?: string | null;
  priorityRules?: { p1?: string; p2?: string; p3?: string } | null;
  targetTitles?: string[] | null;
}

const texts = listOf(text);
export const readPresets = listOf(
  record<AudiencePreset>(
    {
      id: idOrText,
      title: text,
      summary: text,
      reason: text,
      priorityTier: text,
      priorityLevel: text,
      countries: texts,
      product: text,
      companyTypes: texts,
      headcountRanges: texts,
      sellingPoints: text,
      extraDescription: text,
      priorityRules: recordWithoutNulls<NonNullable<AudiencePreset['priorityRules']>>({
        p1: text,
        p2: text,
        p3: text,
      }),
      targetTitles: texts,
    },
    'id',
  ),
);

/** What is left of a proposal's conditions once somebody has struck out some. */
export interface AudiencePresetDraft {
  countries: readonly string[];
  products: readonly string[];
  companyTypes: readonly string[];
  headcountRanges: readonly string[];
}

const AUDIENCE_PRESET_COLLAPSED_COUNT = 4;

/** Each value once, also where several stand in one entry. */
const splitPresetList = (values: string | readonly string[] | null | undefined): string[] => [
  ...new Set(splitValues(typeof values === 'string' ? values : values?.join('、'))),
];

export const buildAudiencePresetDraft = (preset: AudiencePreset): AudiencePresetDraft => ({
  countries: splitPresetList(preset.countries),
  products: splitPresetList(preset.product),
  companyTypes: splitPresetList(preset.companyTypes),
  headcountRanges: splitPresetList(preset.headcountRanges),
});

export const removeAudiencePresetDraftValue = (
  draft: AudiencePresetDraft,
  list: keyof AudiencePresetDraft,
  value: string,
): AudiencePresetDraft => ({ ...draft, [list]: draft[list].filter((other) => other !== value) });

export const hasAudiencePresetDraftContent = (draft: AudiencePresetDraft): boolean =>
  Object.values(draft).some((values: readonly string[]) => values.length > 0);

/** The first proposals, and the selected one wherever it stands. */
export function resolveAudiencePresetList(
  presets: readonly AudiencePreset[],
  isExpanded: boolean,
  selectedId: AudiencePreset['id'] | undefined,
): { visible: readonly AudiencePreset[]; hiddenCount: number } {
  const visible = presets.filter(
    ({ id }, at) => isExpanded || at < AUDIENCE_PRESET_COLLAPSED_COUNT || id === selectedId,
  );
  return { visible, hiddenCount: presets.length - visible.length };
}

/** "03-05"; nothing for a time that cannot be read. */
export function formatPresetMonthDay(time: string | null | undefined): string {
  const date = readUtc(time);
  return date ? monthAndDay(date) : '';
}
