import { isRecord } from '@/platform/is-record';
import { textOrEmpty } from '@/platform/read-value';
import { buildDefaultOutreachEmailSteps, OUTREACH_EMAIL_TONE_OPTIONS } from './email-sequence';
import type { OutreachEmailAttachment, OutreachEmailStep } from './email-step';
import type { StoredOutreachPromptSlots } from './form';
import { normalizeStringList } from './string-list';

/** Drops attachments without a file, which could not be sent. */
export function readAttachments(stored: unknown, step: number): OutreachEmailAttachment[] {
  if (!Array.isArray(stored)) return [];
  return stored
    .filter(isRecord)
    .map(({ id, kind, name, file_key, url, size, mime_type }, index) => ({
      id: textOrEmpty(id) || `attachment-${step}-${index + 1}`,
      kind: kind === 'constraint' ? ('constraint' as const) : ('content' as const),
      name: textOrEmpty(name),
      file_key: textOrEmpty(file_key),
      ...(url ? { url: textOrEmpty(url) } : {}),
      ...(typeof size === 'number' ? { size } : {}),
      ...(mime_type ? { mime_type: textOrEmpty(mime_type) } : {}),
    }))
    .filter(({ name, file_key }) => name && file_key);
}

const readId = (step: unknown): string => (isRecord(step) ? textOrEmpty(step['id']) : '');

/** Adds missing fields and ids to stored mails. */
export function normalizeEmailDesignerSteps(steps: readonly unknown[]): OutreachEmailStep[] {
  const usedIds = new Set(steps.map(readId));
  /** The id for this position may be in use, since deleting a mail shifts the positions. */
  const createUnusedId = (number: number): string => {
    const id = `email-step-${number}`;
    if (usedIds.has(id)) return createUnusedId(number + 1);
    usedIds.add(id);
    return id;
  };
  return steps.map((value, index) => {
    const stored = isRecord(value) ? value : {};
    const number = index + 1;
    return {
      id: readId(value) || createUnusedId(number),
      title: textOrEmpty(stored['title']) || `第 ${number} 封`,
      goal: textOrEmpty(stored['goal']),
      tone:
        OUTREACH_EMAIL_TONE_OPTIONS.find((tone) => tone.value === stored['tone'])?.value ?? 'professional',
      content_points: normalizeStringList(stored['content_points']),
      constraints: normalizeStringList(stored['constraints']),
      notes: textOrEmpty(stored['notes']),
      attachments: readAttachments(stored['attachments'], number),
      ...(stored['source_template'] ? { source_template: textOrEmpty(stored['source_template']) } : {}),
    };
  });
}

/** Reads the mails of older assistants, stored in two lists: first mails and follow-ups. */
export function legacyTemplateSteps(slots: StoredOutreachPromptSlots): OutreachEmailStep[] {
  const { first_email_templates, follow_up_email_templates } = slots.email ?? {};
  const defaults = buildDefaultOutreachEmailSteps();
  const texts = [...(first_email_templates ?? []), ...(follow_up_email_templates ?? [])]
    .map((template) => textOrEmpty(template).trim())
    .filter(Boolean);
  if (!texts.length) return defaults;
  return texts.map((source_template, index) => ({
    id: `legacy-email-step-${index + 1}`,
    title: `第 ${index + 1} 封`,
    goal: defaults[index]?.goal ?? '跟进与补充信息',
    tone: defaults[index]?.tone ?? 'friendly',
    content_points: [],
    constraints: [],
    notes: '',
    attachments: [],
    source_template,
  }));
}

/** The mails of an assistant, from the current or the older storage format. */
export function resolveOutreachEmailDesignerSteps(slots: StoredOutreachPromptSlots): OutreachEmailStep[] {
  const steps: unknown = slots.email?.email_designer?.steps;
  return Array.isArray(steps) && steps.length
    ? normalizeEmailDesignerSteps(steps)
    : legacyTemplateSteps(slots);
}
