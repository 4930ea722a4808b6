import { updateAgentSchedule } from '@/agents/calls/agents';
import { SILENT_NOTIFICATION } from '@/agents/model/schedule';
import { mergeOutreachPromptSlots } from '../../model/default-form';
import { buildOutreachScheduleUpdate } from '../../model/schedule-settings';
import type { OutreachQuickStartDraft } from './draft';

/** Saves the notification settings, which the creation request does not include. Returns false on failure. */
export async function saveNotification(
  agentId: number,
  { scheduleSettings, workdays, workHours, timezone }: OutreachQuickStartDraft,
): Promise<boolean> {
  const isSilent = JSON.stringify(scheduleSettings.notification) === JSON.stringify(SILENT_NOTIFICATION);
  // New assistants are silent.
  if (isSilent) return true;
  const prompt_slots = mergeOutreachPromptSlots({
    schedule: { enabled: true, workdays, work_hours: workHours, timezone },
  });
  const saved = await updateAgentSchedule(
    agentId,
    buildOutreachScheduleUpdate({ prompt_slots }, scheduleSettings),
  );
  return saved.error === undefined;
}
