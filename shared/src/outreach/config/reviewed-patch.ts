import type { DeepPartial } from '@/platform/deep-patch';
import { isRecord } from '@/platform/is-record';
import type { OutreachEmailStep } from '../model/email-step';
import type { OutreachPromptSlots, StoredOutreachPromptSlots } from '../model/form';
import { normalizeEmailDesignerSteps } from '../model/stored-email-steps';

const pick = (from: unknown, names: readonly string[]): Record<string, unknown> =>
  isRecord(from)
    ? Object.fromEntries(names.filter((name) => from[name] !== undefined).map((name) => [name, from[name]]))
    : {};
const STEP_FIELDS = ['title', 'goal', 'tone', 'content_points', 'constraints'];

/**
 * Merges drafted mails into the user's. Attachments and notes stay. Blank points do not replace existing ones, but an
 * empty list does: the user has cleared it.
 */
function mergeSteps(drafted: readonly unknown[], current: readonly OutreachEmailStep[]): OutreachEmailStep[] {
  return normalizeEmailDesignerSteps(
    drafted.map((step, index) => {
      const existing = current[index];
      const next = pick(step, STEP_FIELDS);
      const points = next['content_points'];
      const isBlank =
        !Array.isArray(points) || (points.length > 0 && !points.some((point) => String(point).trim()));
      return {
        ...existing,
        ...next,
        ...(existing && isBlank ? { content_points: existing.content_points } : {}),
      };
    }),
  );
}

/**
 * Picks the parts of a draft that may change the form: the values that the user has reviewed, and the channels. A
 * draft must never change schedule, mailbox or approval mode unnoticed.
 */
export function buildReviewedPatch(
  draft: StoredOutreachPromptSlots,
  current: OutreachPromptSlots,
): DeepPartial<OutreachPromptSlots> {
  const { prospect, email, schedule } = draft;
  const targeting = pick(prospect?.targeting, ['mode', 'countries', 'company_types', 'contact_requirements']);
  const steps = email?.email_designer?.steps;
  const parts: Record<string, Record<string, unknown>> = {
    prospect: {
      ...pick(prospect, ['target_profile_description']),
      ...(Object.keys(targeting).length ? { targeting } : {}),
    },
    email: {
      ...pick(email, ['signature']),
      ...(steps?.length
        ? { email_designer: { steps: mergeSteps(steps, current.email.email_designer.steps) } }
        : {}),
    },
    schedule: pick(schedule, ['channels']),
  };
  return Object.fromEntries(Object.entries(parts).filter(([, part]) => Object.keys(part).length));
}
