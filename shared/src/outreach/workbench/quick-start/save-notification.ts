import { updateAgentSchedule, type PoolTier } from '@/agents/calls/agents';
import { buildDefaultOutreachScheduleSettings, mergeOutreachPromptSlots } from '../../model/default-form';
import { buildOutreachScheduleUpdate } from '../../model/schedule-settings';
import type { OutreachQuickStartDraft } from './draft';
import { buildQuickStartPayload } from './request';

/** Where the results are sent is no part of the request: it is saved once the assistant is there. False: it was not. */
export async function saveNotification(
  agentId: number,
  sent: OutreachQuickStartDraft,
  tier: PoolTier | null,
): Promise<boolean> {
  const usual = buildDefaultOutreachScheduleSettings();
  if (JSON.stringify(sent.scheduleSettings) === JSON.stringify(usual)) return true;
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
