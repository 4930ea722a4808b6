import { isRecord } from '@/platform/is-record';
import { toRecord, toText, toTextList, type UntypedRecord } from './read-values';

const hasText = (value: unknown): boolean => toText(value) !== '' || toTextList(value).length > 0;

/**
 * Merges a draft into the settings. Lists are replaced, except mails, which are merged by index. Blank points do not
 * replace existing ones.
 */
function merge(current: unknown, patch: unknown): unknown {
  if (patch === undefined) return current;
  if (!isRecord(patch)) return patch;
  const merged: UntypedRecord = { ...toRecord(current) };
  for (const [key, value] of Object.entries(patch)) {
    const existing = merged[key];
    if (key === 'steps' && Array.isArray(value)) {
      const steps: unknown[] = Array.isArray(existing) ? existing : [];
      merged[key] = value.map((step, index) => merge(steps[index], step));
    } else if (key !== 'content_points' || toTextList(value).length || !hasText(existing))
      merged[key] = merge(existing, value);
  }
  return merged;
}

export const mergePromptSlots = (slots: unknown, patch: unknown): UntypedRecord =>
  toRecord(merge(toRecord(slots), patch));
