import { isRecord } from '@/platform/is-record';
import { textOrEmpty } from '@/platform/read-value';
import type { OutreachKbDraft } from '../../model/config-draft';
import { OUTREACH_EMAIL_TONE_OPTIONS } from '../../model/email-sequence';
import type { OutreachEmailStep, OutreachEmailTone } from '../../model/email-step';
import type { OutreachPromptSlots, OutreachTargeting } from '../../model/form';
import { normalizeEmailDesignerSteps, readAttachments } from '../../model/stored-email-steps';
import { normalizeStringList } from '../../model/string-list';
import { OUTREACH_CONTACT_REQUIREMENT_OPTIONS } from '../../model/targeting';
import { TARGETING_MODES } from '../parts/TargetingModeSwitch';
import { toCountryCode } from '../sections/targeting/country-choices';
import type { KbApplyPayload } from './props';

export interface DraftStep extends Omit<OutreachEmailStep, 'tone'> {
  /** Undefined if the draft's tone is unknown. */
  tone: OutreachEmailTone | undefined;
}
/** The settings that a draft can change. The user reviews them before they are applied to the form. */
export interface DraftSettings extends Omit<OutreachTargeting, 'mode'> {
  /** Undefined if the draft's mode is unknown. */
  mode: OutreachTargeting['mode'] | undefined;
  target_profile_description: string;
  signature: string;
  steps: DraftStep[];
}

/** Finds an option by its value or label: drafts and older settings may contain either. */
const findOption = <Value extends string>(
  options: readonly { value: Value; label: string }[],
  text: string,
): Value | undefined => options.find(({ value, label }) => value === text || label === text)?.value;
const toRequirement = (text: string): string =>
  findOption(OUTREACH_CONTACT_REQUIREMENT_OPTIONS, text) ?? text;

/** The form's current values of these settings. */
export const readFormSettings = ({ prospect, email }: OutreachPromptSlots): DraftSettings => ({
  mode: prospect.targeting.mode,
  countries: prospect.targeting.countries.map(toCountryCode),
  company_types: prospect.targeting.company_types,
  contact_requirements: prospect.targeting.contact_requirements.map(toRequirement),
  target_profile_description: prospect.target_profile_description.trim(),
  signature: email.signature.trim(),
  steps: normalizeEmailDesignerSteps(email.email_designer.steps),
});

const toRecord = (value: unknown): Record<string, unknown> => (isRecord(value) ? value : {});
const trimmed = (value: unknown) => textOrEmpty(value).trim();
/** Drafts may contain these instead of leaving a value out. */
const [NO_VALUE, NO_RESTRICTION] = ['—', '不限'];
const readText = (value: unknown): string => {
  const text = Array.isArray(value) ? normalizeStringList(value).join(' · ') : trimmed(value);
  return text === NO_VALUE ? '' : text;
};
/** Entries may become equal when they are converted. */
const readList = (value: unknown, convert = (text: string) => text): string[] => [
  ...new Set(
    normalizeStringList(value)
      .filter((text) => text !== NO_VALUE && text !== NO_RESTRICTION)
      .map((text) => convert(text)),
  ),
];
const readIfPresent = <Value>(value: unknown, current: Value, read: (value: unknown) => Value): Value =>
  value === undefined ? current : read(value);

/** Keeps what the draft lacks or leaves empty, except constraints, which it can clear. */
function applyDraftToStep(current: DraftStep | undefined, draft: unknown, index: number) {
  const { title, goal, tone, content_points, constraints, notes, attachments } = toRecord(draft);
  const points = normalizeStringList(content_points);
  const files = readAttachments(attachments, index + 1);
  return {
    ...current,
    title: trimmed(title) || current?.title,
    goal: trimmed(goal) || current?.goal,
    tone: trimmed(tone) ? findOption(OUTREACH_EMAIL_TONE_OPTIONS, trimmed(tone)) : current?.tone,
    content_points: points.length ? points : current?.content_points,
    constraints: constraints === undefined ? current?.constraints : constraints,
    notes: trimmed(notes) || current?.notes,
    attachments: files.length ? files : current?.attachments,
  };
}
function applyDraftToSteps(current: readonly DraftStep[], drafts: readonly unknown[]): DraftStep[] {
  const steps = drafts.map((draft, index) => applyDraftToStep(current[index], draft, index));
  // Keeps an unknown tone undefined for the review; `normalizeEmailDesignerSteps` would set the default.
  return normalizeEmailDesignerSteps(steps).map((step, index) => ({ ...step, tone: steps[index]?.tone }));
}

/**
 * Applies a draft to the settings. A language model writes drafts, so values may be missing, which keeps the current
 * ones, or have another type, which clears lists and texts.
 */
export function mergePromptSlots(current: DraftSettings, patch: unknown): DraftSettings {
  const { prospect, email } = toRecord(patch);
  const { targeting, target_profile_description: profile } = toRecord(prospect);
  const { mode, countries, company_types, contact_requirements } = toRecord(targeting);
  const { signature, email_designer } = toRecord(email);
  const { steps } = toRecord(email_designer);
  return {
    mode: trimmed(mode) ? findOption(TARGETING_MODES, trimmed(mode)) : current.mode,
    countries: readIfPresent(countries, current.countries, (list) => readList(list, toCountryCode)),
    company_types: readIfPresent(company_types, current.company_types, (list) => readList(list)),
    contact_requirements: readIfPresent(contact_requirements, current.contact_requirements, (list) =>
      readList(list, toRequirement),
    ),
    target_profile_description: readIfPresent(profile, current.target_profile_description, readText),
    signature: readIfPresent(signature, current.signature, readText),
    steps: Array.isArray(steps) && steps.length ? applyDraftToSteps(current.steps, steps) : current.steps,
  };
}

export type DraftSettingName = keyof DraftSettings;
const findChangedSettings = (before: DraftSettings, after: DraftSettings): DraftSettingName[] =>
  (Object.keys(before) as DraftSettingName[]).filter(
    (name) => JSON.stringify(before[name]) !== JSON.stringify(after[name]),
  );

/** Compares an assistant's settings with a draft. */
export interface KbPreviewCompareModel {
  agentName: string;
  avatarUrl: string;
  before: DraftSettings;
  after: DraftSettings;
  /** The settings that the draft changes. Only these are editable. */
  changed: readonly DraftSettingName[];
}
export function buildKbPreviewCompareModel(from: {
  data: OutreachKbDraft;
  currentSlots: OutreachPromptSlots;
  agentName: string;
  avatarUrl: string;
}): KbPreviewCompareModel {
  const before = readFormSettings(from.currentSlots);
  const after = mergePromptSlots(before, from.data.patch);
  return {
    agentName: from.agentName.trim() || '未命名助手',
    avatarUrl: from.avatarUrl,
    before,
    after,
    changed: findChangedSettings(before, after),
  };
}

/** The draft with the user's edits. */
export interface KbPreviewEditState {
  afterAgentName: string;
  settings: DraftSettings;
}
export const createKbPreviewEditState = ({
  agentName,
  after,
}: KbPreviewCompareModel): KbPreviewEditState => ({
  afterAgentName: agentName,
  settings: after,
});

/** The reviewed changes to the form. The draft's channels are applied without review. */
export function buildEditedApplyPayload({
  patch,
  model,
  edits,
}: {
  patch: unknown;
  model: KbPreviewCompareModel;
  edits: KbPreviewEditState;
}): KbApplyPayload {
  const name = edits.afterAgentName.trim();
  // Replaces an unknown mode or tone by the default, unless the user has selected one.
  const settings = {
    ...edits.settings,
    mode: edits.settings.mode ?? ('fixed' as const),
    steps: normalizeEmailDesignerSteps(edits.settings.steps),
  };
  const changes: Partial<typeof settings> = Object.fromEntries(
    findChangedSettings(model.before, settings).map((setting) => [setting, settings[setting]]),
  );
  const { target_profile_description, signature, steps, ...targeting } = changes;
  const { channels } = toRecord(toRecord(patch)['schedule']);
  return {
    name: name && name !== model.agentName ? name : undefined,
    patch: {
      prospect: { target_profile_description, targeting },
      email: { signature, email_designer: { steps } },
      schedule: { channels: Array.isArray(channels) ? normalizeStringList(channels) : undefined },
    },
  };
}
