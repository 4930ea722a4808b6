import type { OutreachKbDraft } from '../../model/config-draft';
import type { OutreachPromptSlots } from '../../model/form';
import { toCountryCode } from '../sections/targeting/country-choices';
import { modes, NO_RESTRICTION, NO_VALUE, requirements, tones } from './labels';
import { mergePromptSlots } from './merge-prompt-slots';
import {
  fieldChanged,
  pathInPatch,
  readPath,
  readText,
  readList,
  toRecord,
  toText,
  toTextList,
  type UntypedRecord,
} from './read-values';

/** The compared fields of one mail. */
export interface KbPreviewStep {
  title: string;
  goal: string;
  /** The tone's label; unknown tones stay unchanged. */
  tone: string;
  contentPoints: string[];
  constraints: string[];
}
export type KbValue = string | readonly string[];
export interface KbPreviewField {
  key: string;
  label: string;
  kind: 'mode' | 'text' | 'chips';
  before: KbValue;
  after: KbValue;
}
interface KbFieldsSection {
  id: 'targeting';
  kind: 'fields';
  fields: KbPreviewField[];
  note?: string;
}
interface KbStepsSection {
  id: 'content_template';
  kind: 'steps';
  beforeSteps: KbPreviewStep[];
  afterSteps: KbPreviewStep[];
  signatureBefore: string;
  signatureAfter: string;
  /** False if only the signature differs. */
  stepsChanged: boolean;
}
export type KbPreviewSection = KbFieldsSection | KbStepsSection;

/** Compares an assistant's settings with a draft that was generated from the knowledge base. */
export interface KbPreviewCompareModel {
  agentName: string;
  afterAgentName: string;
  avatarUrl: string;
  /** Contains only values that the draft changes. */
  sections: KbPreviewSection[];
  hasContent: boolean;
}

/** Paths of the compared values in the settings. */
export const MODE_PATH = 'prospect.targeting.mode';
export const PROFILE_PATH = 'prospect.target_profile_description';
export const COUNTRIES_PATH = 'prospect.targeting.countries';
export const COMPANY_TYPES_PATH = 'prospect.targeting.company_types';
export const REQUIREMENTS_PATH = 'prospect.targeting.contact_requirements';
export const STEPS_PATH = 'email.email_designer.steps';
export const SIGNATURE_PATH = 'email.signature';

const identity = (text: string) => text;
const orNoRestriction = (list: string[]) => (list.length ? list : [NO_RESTRICTION]);
const LISTS: readonly [key: string, label: string, read: (text: string) => string][] = [
  [COUNTRIES_PATH, '国家/地区', toCountryCode],
  [COMPANY_TYPES_PATH, '公司类型', identity],
  [REQUIREMENTS_PATH, '联系人要求', requirements.toLabel],
];

function buildTargetingSection(
  patch: UntypedRecord,
  current: unknown,
  merged: UntypedRecord,
): KbFieldsSection | null {
  const fields: KbPreviewField[] = [];
  let note: string | undefined;
  const modeBefore = toText(readPath(current, MODE_PATH)) || 'fixed';
  const modeAfter = toText(readPath(merged, MODE_PATH)) || modeBefore;
  if (pathInPatch(patch, MODE_PATH) && modeBefore !== modeAfter) {
    const [before, after] = [modes.toLabel(modeBefore), modes.toLabel(modeAfter)];
    fields.push({ key: MODE_PATH, label: '筛选方式', kind: 'mode', before, after });
    if ([modeBefore, modeAfter].every((mode) => modes.toLabel(mode) !== mode))
      note = `筛选方式将改为「${after}」`;
  }
  const [before, after] = [readText(current, PROFILE_PATH), readText(merged, PROFILE_PATH)];
  if (pathInPatch(patch, PROFILE_PATH) && before !== after)
    fields.push({
      key: PROFILE_PATH,
      label: '触达池画像',
      kind: 'text',
      before: before || NO_VALUE,
      after: after || NO_VALUE,
    });
  for (const [key, label, read] of LISTS) {
    const lists = [current, merged].map((slots) => readList(slots, key).map(read));
    const [old = [], next = []] = lists;
    if (!pathInPatch(patch, key) || !fieldChanged(old, next)) continue;
    fields.push({ key, label, kind: 'chips', before: orNoRestriction(old), after: orNoRestriction(next) });
  }
  return fields.length ? { id: 'targeting', kind: 'fields', fields, ...(note && { note }) } : null;
}

function readSteps(slots: unknown): KbPreviewStep[] {
  const steps = readPath(slots, STEPS_PATH);
  return (Array.isArray(steps) ? steps : []).map((value) => {
    const step = toRecord(value);
    return {
      title: toText(step['title']),
      goal: toText(step['goal']),
      tone: tones.toLabel(toText(step['tone'])),
      contentPoints: toTextList(step['content_points']),
      constraints: toTextList(step['constraints']),
    };
  });
}
const hasStepChanged = (one: KbPreviewStep, other: KbPreviewStep | undefined) =>
  !other ||
  fieldChanged([one.title, one.goal, one.tone], [other.title, other.goal, other.tone]) ||
  fieldChanged(one.contentPoints, other.contentPoints) ||
  fieldChanged(one.constraints, other.constraints);

function buildContentTemplateSection(
  patch: UntypedRecord,
  current: unknown,
  merged: UntypedRecord,
): KbStepsSection | null {
  const [old, next] = [readSteps(current), readSteps(merged)];
  const stepsChanged =
    pathInPatch(patch, STEPS_PATH) &&
    (old.length !== next.length || old.some((step, index) => hasStepChanged(step, next[index])));
  const [before, after] = [readText(current, SIGNATURE_PATH), readText(merged, SIGNATURE_PATH)];
  if (!stepsChanged && !(pathInPatch(patch, SIGNATURE_PATH) && before !== after)) return null;
  return {
    id: 'content_template',
    kind: 'steps',
    beforeSteps: stepsChanged ? old : next,
    afterSteps: next.length ? next : old,
    signatureBefore: before || NO_VALUE,
    signatureAfter: after || NO_VALUE,
    stepsChanged,
  };
}

/** Compares a draft with the current form. */
export function buildKbPreviewCompareModel(from: {
  data: OutreachKbDraft | null;
  currentSlots: OutreachPromptSlots;
  agentName: string;
  afterAgentName?: string | undefined;
  avatarUrl: string;
}): KbPreviewCompareModel {
  const patch = toRecord(from.data?.patch);
  const merged = mergePromptSlots(from.currentSlots, patch);
  const sections = [buildTargetingSection, buildContentTemplateSection]
    .map((build) => build(patch, from.currentSlots, merged))
    .filter((section) => section !== null);
  const agentName = from.agentName.trim() || '未命名助手';
  const afterAgentName = from.afterAgentName?.trim() || agentName;
  const hasContent = sections.length > 0 || agentName !== afterAgentName;
  return { agentName, afterAgentName, avatarUrl: from.avatarUrl, sections, hasContent };
}
