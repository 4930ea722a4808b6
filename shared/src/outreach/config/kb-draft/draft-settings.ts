import { isRecord } from '@/platform/is-record';
import { textOrEmpty } from '@/platform/read-value';
import type { OutreachKbDraft } from '../../model/config-draft';
import { OUTREACH_EMAIL_TONE_OPTIONS } from '../../model/email-sequence';
import type { OutreachEmailStep } from '../../model/email-step';
import type { OutreachPromptSlots, OutreachTargeting } from '../../model/form';
import { normalizeEmailDesignerSteps } from '../../model/stored-email-steps';
import { normalizeStringList } from '../../model/string-list';
import { OUTREACH_CONTACT_REQUIREMENT_OPTIONS } from '../../model/targeting';
import { toCountryCode } from '../sections/targeting/country-choices';
import type { KbApplyPayload } from './props';

/** The settings that a draft can change. The user reviews them before they are applied to the form. */
export interface DraftSettings extends OutreachTargeting {
  target_profile_description: string;
  signature: string;
  steps: OutreachEmailStep[];
}

export const readDraftSettings = ({ prospect, email }: OutreachPromptSlots): DraftSettings => ({
  mode: prospect.targeting.mode,
  countries: prospect.targeting.countries,
  company_types: prospect.targeting.company_types,
  contact_requirements: prospect.targeting.contact_requirements,
  target_profile_description: prospect.target_profile_description.trim(),
  signature: email.signature.trim(),
  steps: normalizeEmailDesignerSteps(email.email_designer.steps),
});

const toRecord = (value: unknown): Record<string, unknown> => (isRecord(value) ? value : {});
const trimmed = (value: unknown) => textOrEmpty(value).trim();
/** A list without blanks and duplicates; undefined if the draft has none. */
const readList = (list: unknown, toValue = (text: string) => text): string[] | undefined =>
  Array.isArray(list)
    ? normalizeStringList(normalizeStringList(list).map((text) => toValue(text)))
    : undefined;
/** Drafts may contain an option's label in place of its value. */
const toOptionValue = (options: readonly { value: string; label: string }[], text: string): string =>
  options.find(({ label }) => label === text)?.value ?? text;

/** Keeps the current notes and attachments, and each value that the draft lacks. */
function applyDraftToStep(current: OutreachEmailStep | undefined, draft: unknown) {
  const { title, goal, tone, content_points, constraints } = toRecord(draft);
  const points = normalizeStringList(content_points);
  return {
    ...current,
    title: trimmed(title) || current?.title,
    goal: trimmed(goal) || current?.goal,
    tone: toOptionValue(OUTREACH_EMAIL_TONE_OPTIONS, trimmed(tone)) || current?.tone,
    content_points: points.length ? points : current?.content_points,
    constraints: Array.isArray(constraints) ? constraints : current?.constraints,
  };
}

/** Applies a draft to the settings. A language model writes drafts, so values may be missing or have another type. */
export function mergePromptSlots(current: DraftSettings, patch: unknown): DraftSettings {
  const { prospect, email } = toRecord(patch);
  const { targeting, target_profile_description: profile } = toRecord(prospect);
  const { mode, countries, company_types, contact_requirements } = toRecord(targeting);
  const { signature, email_designer } = toRecord(email);
  const { steps } = toRecord(email_designer);
  return {
    mode: mode === 'profile' || mode === 'fixed' ? mode : current.mode,
    countries: readList(countries, toCountryCode) ?? current.countries,
    company_types: readList(company_types) ?? current.company_types,
    contact_requirements:
      readList(contact_requirements, (text) => toOptionValue(OUTREACH_CONTACT_REQUIREMENT_OPTIONS, text)) ??
      current.contact_requirements,
    target_profile_description:
      typeof profile === 'string' ? profile.trim() : current.target_profile_description,
    signature: typeof signature === 'string' ? signature.trim() : current.signature,
    steps:
      Array.isArray(steps) && steps.length
        ? normalizeEmailDesignerSteps(
            steps.map((step, index) => applyDraftToStep(current.steps[index], step)),
          )
        : current.steps,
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
  const before = readDraftSettings(from.currentSlots);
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
  const changes: Partial<DraftSettings> = Object.fromEntries(
    findChangedSettings(model.before, edits.settings).map((setting) => [setting, edits.settings[setting]]),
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
