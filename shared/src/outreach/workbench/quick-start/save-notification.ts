import { updateAgentSchedule, type PoolTier } from '@/agents/calls/agents';
import { buildDefaultOutreachScheduleSettings, mergeOutreachPromptSlots } from '../../model/default-form';
import { buildOutreachScheduleUpdate } from '../../model/schedule-settings';
import type { OutreachQuickStartDraft } from './draft';
import { buildQuickStartPayload } from './request';

/** Saves the notification settings, which the creation request does not include. Returns false on failure. */
export async function saveNotification(
  agentId: number,
  sent: OutreachQuickStartDraft,
  tier: PoolTier | null,
): Promise<boolean> {
  const defaults = buildDefaultOutreachScheduleSettings();
  if (JSON.stringify(sent.scheduleSettings) === JSON.stringify(defaults)) return true;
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
