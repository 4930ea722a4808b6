import { idOrText, listOf, record, recordWithoutNulls, text } from '@/core/http/read-record';
import { readUtc } from '@/platform/time';
import { monthAndDay } from '@/platform/time/digits';
import { splitValues } from '../rules/card';

/** An audience proposed by the service, based on the knowledge base. */
export interface AudiencePreset {
  id: string | number;
  title?: string | null;
  summary?: string | null;
  /** Why it suits the user. */
  reason?: string | null;
  priorityTier?: string | null;
  /** "primary" is highlighted. */
  priorityLevel?: string | null;
  countries?: string[] | null;
  /** May contain several products. */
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
    { required: ['id'] },
  ),
);

/** The conditions of a preset, from which the user can remove values. */
export interface AudiencePresetDraft {
  countries: readonly string[];
  products: readonly string[];
  companyTypes: readonly string[];
  headcountRanges: readonly string[];
}

const AUDIENCE_PRESET_COLLAPSED_COUNT = 4;

/** Splits combined entries and removes duplicates. */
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

/** The visible presets: the first ones and the selected one, or all when expanded. */
export function resolveAudiencePresetList(
  presets: readonly AudiencePreset[],
  isExpanded: boolean,
  selectedId: AudiencePreset['id'] | undefined,
): { visible: readonly AudiencePreset[]; hiddenCount: number } {
  const visible = presets.filter(
    ({ id }, index) => isExpanded || index < AUDIENCE_PRESET_COLLAPSED_COUNT || id === selectedId,
  );
  return { visible, hiddenCount: presets.length - visible.length };
}

/** "03-05"; empty for an invalid time. */
export function formatPresetMonthDay(time: string | null | undefined): string {
  const date = readUtc(time);
  return date ? monthAndDay(date) : '';
}
