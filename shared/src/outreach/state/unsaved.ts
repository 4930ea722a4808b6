import { isRecord } from '@/prospects/data/read-record';
import type { OutreachEditor } from './types';

/** Records in one order of fields and without those that are absent. */
function ordered(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(ordered);
  if (!isRecord(value)) return value;
  const names = Object.keys(value).filter((name) => value[name] !== undefined);
  return Object.fromEntries(names.toSorted().map((name) => [name, ordered(value[name])]));
}
const isSame = (a: unknown, b: unknown): boolean =>
  a === b || JSON.stringify(ordered(a)) === JSON.stringify(ordered(b));

/** Leaving the form would lose something. */
export const isFormDirty = (editor: OutreachEditor | null): boolean =>
  editor !== null &&
  editor.modalMode !== 'view' &&
  !(isSame(editor.form, editor.formSnapshot) && isSame(editor.scheduleSettings, editor.settingsSnapshot));
