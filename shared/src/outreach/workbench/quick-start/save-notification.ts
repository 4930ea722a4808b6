import { updateAgentSchedule, type PoolTier } from '@/agents/calls/agents';
import { SILENT_NOTIFICATION } from '@/agents/model/schedule';
import { mergeOutreachPromptSlots } from '../../model/default-form';
import { buildOutreachScheduleUpdate } from '../../model/schedule-settings';
import type { OutreachQuickStartDraft } from './draft';
import { buildQuickStartPayload } from './request';

/** Saves the notification settings, which the creation request does not include. Returns false on failure. */
export async function saveNotification(
  agentId: number,
  sent: OutreachQuickStartDraft,
  tier: PoolTier | null,
): Promise<boolean> {
  if (JSON.stringify(sent.scheduleSettings.notification) === JSON.stringify(SILENT_NOTIFICATION)) return true;
  const { prompt_slots } = buildQuickStartPayload(sent, '', tier);
  const saved = await updateAgentSchedule(
    agentId,
    buildOutreachScheduleUpdate(
      { prompt_slots: mergeOutreachPromptSlots(prompt_slots) },
      sent.scheduleSettings,
    ),
  );
  return saved.error === undefined;
}
