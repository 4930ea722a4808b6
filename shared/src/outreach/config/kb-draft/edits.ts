import { isRecord } from '@/platform/is-record';
import { toCountryCode } from '../sections/targeting/country-choices';
import {
  COMPANY_TYPES_PATH,
  COUNTRIES_PATH,
  MODE_PATH,
  REQUIREMENTS_PATH,
  SIGNATURE_PATH,
  STEPS_PATH,
  type KbPreviewCompareModel,
  type KbPreviewSection,
  type KbPreviewStep,
  type KbValue,
} from './compare';
import { normalizeChipList, modes, NO_VALUE, requirements, tones } from './labels';
import type { KbApplyPayload } from './props';
import {
  pathInPatch,
  joinTexts,
  readPath,
  toRecord,
  toText,
  setByPath,
  type UntypedRecord,
} from './read-values';

/** The draft with the user's edits. Immutable. */
export interface KbPreviewEditState {
  afterAgentName: string;
  /** Values by field key. */
  fields: Record<string, KbValue>;
  afterSteps: KbPreviewStep[];
}

const editable = (value: KbValue): KbValue => (value === NO_VALUE ? '' : value);

export function createKbPreviewEditState(model: KbPreviewCompareModel): KbPreviewEditState {
  const state: KbPreviewEditState = { afterAgentName: model.afterAgentName, fields: {}, afterSteps: [] };
  for (const section of model.sections)
    if (section.kind === 'fields')
      for (const { key, after } of section.fields) state.fields[key] = editable(after);
    else {
      state.afterSteps = section.afterSteps;
      state.fields[SIGNATURE_PATH] = editable(section.signatureAfter);
    }
  return state;
}

/** Converts a field's displayed value into its stored one. */
function toApiFieldValue(key: string, value: KbValue): string | string[] {
  const chips = () => normalizeChipList(value);
  switch (key) {
    case MODE_PATH: {
      const mode = modes.toValue((typeof value === 'string' ? value : (value[0] ?? '')).trim());
      return mode === 'profile' ? mode : 'fixed';
    }
    case REQUIREMENTS_PATH:
      return chips().map(requirements.toValue);
    case COUNTRIES_PATH:
      return [...new Set(chips().map(toCountryCode))];
    case COMPANY_TYPES_PATH:
      return chips();
    default:
      return typeof value === 'string' ? value : joinTexts(value);
  }
}

/** Parts of a draft that the preview does not show. */
const NEVER_APPLIED = ['name', 'company', 'sender', 'copy_policy'];
const omit = (record: UntypedRecord, names: readonly string[]): UntypedRecord =>
  Object.fromEntries(Object.entries(record).filter(([name]) => !names.includes(name)));

/** Applies the user's edits to the draft. */
export function buildEditedApplyPayload({
  patch,
  model,
  edits,
}: {
  patch: unknown;
  model: KbPreviewCompareModel;
  edits: KbPreviewEditState;
}): KbApplyPayload {
  let next = omit(toRecord(structuredClone(patch)), NEVER_APPLIED);
  const { prospect } = next;
  if (isRecord(prospect)) next = { ...next, prospect: omit(prospect, ['target_products']) };
  for (const section of model.sections) {
    if (section.kind === 'fields') {
      for (const { key } of section.fields) {
        const value = edits.fields[key];
        if (value !== undefined) next = setByPath(next, key, toApiFieldValue(key, value));
      }
      continue;
    }
    if (section.stepsChanged) next = setByPath(next, STEPS_PATH, editedSteps(patch, edits.afterSteps));
    const signature = edits.fields[SIGNATURE_PATH];
    if (signature !== undefined)
      next = setByPath(next, SIGNATURE_PATH, toApiFieldValue(SIGNATURE_PATH, signature));
  }
  const name = edits.afterAgentName.trim();
  return { patch: next, ...(name && { name }) };
}

const CHANNELS = 'schedule.channels';
const shownKeys = (section: KbPreviewSection): string[] => {
  if (section.kind === 'fields') return section.fields.map(({ key }) => key);
  const { stepsChanged, signatureBefore, signatureAfter } = section;
  return [
    ...(stepsChanged ? [STEPS_PATH] : []),
    ...(signatureBefore === signatureAfter ? [] : [SIGNATURE_PATH]),
  ];
};

/** Picks the values that the preview has shown, and the channels. The others are unchanged or were not reviewed. */
export const pickShownChanges = (patch: unknown, { sections }: KbPreviewCompareModel): UntypedRecord =>
  [...sections.flatMap(shownKeys), CHANNELS]
    .filter((key) => pathInPatch(patch, key))
    .reduce<UntypedRecord>((part, key) => setByPath(part, key, readPath(patch, key)), {});

function editedSteps(patch: unknown, steps: readonly KbPreviewStep[]): UntypedRecord[] {
  const drafted = readPath(patch, STEPS_PATH);
  return steps.map(({ title, goal, tone, contentPoints, constraints }, index) => {
    const draft = toRecord(Array.isArray(drafted) ? drafted[index] : undefined);
    return {
      ...draft,
      title: title || toText(draft['title']),
      goal: goal || toText(draft['goal']),
      tone: tones.toValue(tone.trim()),
      content_points: [...contentPoints],
      constraints: [...constraints],
    };
  });
}
