import { isRecord } from '@/platform/is-record';
import { recordOf, textOf, textsOf, type Values } from './read-values';

const hasText = (value: unknown): boolean => textOf(value) !== '' || textsOf(value).length > 0;

/**
 * Merges a draft into the settings. Lists are replaced, except mails, which are merged by index. Blank points do not
 * replace existing ones.
 */
function merge(current: unknown, patch: unknown): unknown {
  if (patch === undefined) return current;
  if (!isRecord(patch)) return patch;
  const merged: Values = { ...recordOf(current) };
  for (const [key, value] of Object.entries(patch)) {
    const existing = merged[key];
    if (key === 'steps' && Array.isArray(value)) {
      const steps: unknown[] = Array.isArray(existing) ? existing : [];
      merged[key] = value.map((step, index) => merge(steps[index], step));
    } else if (key !== 'content_points' || textsOf(value).length || !hasText(existing))
      merged[key] = merge(existing, value);
  }
  return merged;
}

export const mergePromptSlots = (slots: unknown, patch: unknown): Values =>
  recordOf(merge(recordOf(slots), patch));
