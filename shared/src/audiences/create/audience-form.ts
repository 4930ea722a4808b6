import type { AudienceDraft } from '@/agents/model/audience-request';
import { AGENT_COMPANY_TYPE_OPTIONS } from '@/agents/model/options';
import type { AcquisitionAgent } from '@/agents/model/record';
import { splitValues } from '../rules/card';
import { deriveAudienceName } from './audience-name';
import type { AudiencePreset, AudiencePresetDraft } from './presets';

export const COMPANY_TYPE_OPTIONS = [
  { label: '采购商（买家）', value: '采购商' },
  { label: '供应商（同行 / 货源）', value: '供应商' },
  ...AGENT_COMPANY_TYPE_OPTIONS,
];

/** The form of a new audience. Stored on the device, so fields keep their names. */
export interface AudienceForm {
  countries: string[];
  product: string;
  companyTypes: string[];
  /** Null until the user enters a name; until then it is derived from the conditions. */
  name: string | null;
  sellingPoints: string;
  headcountRanges: string[];
  extraDescription: string;
  /** The preset that was last applied. */
  presetId: AudiencePreset['id'] | null;
}
export const EMPTY_FORM: AudienceForm = {
  countries: [],
  product: '',
  companyTypes: [],
  name: null,
  sellingPoints: '',
  headcountRanges: [],
  extraDescription: '',
  presetId: null,
};

export const derivedNameOf = ({ countries, product, companyTypes }: AudienceForm): string =>
  deriveAudienceName(countries, product, companyTypes);
export const nameOf = (form: AudienceForm): string => form.name ?? derivedNameOf(form);

export const hasDetails = (form: AudienceForm): boolean =>
  [form.headcountRanges, form.sellingPoints, form.extraDescription].some(({ length }) => length > 0);

export const missingFieldsOf = (form: AudienceForm) => ({
  countries: !form.countries.length,
  product: !form.product.trim(),
  companyTypes: !form.companyTypes.length,
  name: !nameOf(form).trim(),
});

/** The conditions of an existing audience, without empty fields. */
export function conditionsOf({
  prompt_slots: { icp, seller } = {},
}: AcquisitionAgent): Partial<AudienceForm> {
  const conditions = {
    countries: splitValues(icp?.countries),
    product: seller?.main_products?.trim() ?? '',
    companyTypes: [...(icp?.company_types ?? [])],
    headcountRanges: (icp?.headcount_ranges ?? []).map(String),
    sellingPoints: seller?.selling_points?.trim() ?? '',
    extraDescription: icp?.extra_description?.trim() ?? '',
  };
  return Object.fromEntries(Object.entries(conditions).filter(([, value]) => value.length > 0));
}

/** Replaces the form's conditions with those of a preset. Without a title, the name is derived from the previous ones. */
export const fillAudienceForm = (
  before: AudienceForm,
  preset: AudiencePreset,
  draft: AudiencePresetDraft,
): AudienceForm => ({
  countries: [...draft.countries],
  product: draft.products.join('、'),
  companyTypes: [...draft.companyTypes],
  headcountRanges: [...draft.headcountRanges],
  sellingPoints: preset.sellingPoints?.trim() ?? '',
  extraDescription: preset.extraDescription?.trim() ?? '',
  name: preset.title?.trim() || derivedNameOf(before),
  presetId: preset.id,
});

/** Reverts an applied preset but keeps fields that were changed afterwards. */
export function undoFill(before: AudienceForm, filled: AudienceForm, now: AudienceForm): AudienceForm {
  const changed = Object.entries(now).filter(
    ([field, value]) => value !== filled[field as keyof AudienceForm],
  );
  return { ...before, ...Object.fromEntries(changed) };
}

/** Whether the form has typed text, which would be laborious to enter again. */
export const hasTypedText = ({ product, name, sellingPoints, extraDescription }: AudienceForm): boolean =>
  [product, name, sellingPoints, extraDescription].some((text) => text?.trim());

/** The new audience to request. The applied preset adds priority rules and job titles, which the form does not show. */
export const audienceDraft = (
  form: AudienceForm,
  { priorityRules, targetTitles }: Partial<AudiencePreset> = {},
): AudienceDraft => ({
  name: nameOf(form).trim(),
  countries: form.countries,
  product: form.product,
  companyTypes: form.companyTypes,
  sellingPoints: form.sellingPoints,
  headcountRanges: form.headcountRanges,
  extraDescription: form.extraDescription,
  ...(priorityRules && { priorityRules }),
  ...(targetTitles && { targetTitles }),
});
