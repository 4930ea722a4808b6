import { isAgentFormDirty } from '@/agents/model/unsaved';
import type { OutreachEditor } from './types';

/** Leaving the form would lose something. */
export const isFormDirty = (editor: OutreachEditor | null): boolean =>
  editor !== null &&
  editor.modalMode !== 'view' &&
  (editor.isScheduleUnsaved ||
    isAgentFormDirty(editor.form, editor.formSnapshot) ||
    isAgentFormDirty(editor.scheduleSettings, editor.settingsSnapshot));
