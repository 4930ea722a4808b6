import { deepPatch } from '@/platform/deep-patch';
import { agentToOutreachForm } from '../model/default-form';
import { agentScheduleToOutreachSettings } from '../model/schedule-settings';
import type { OutreachFormValues } from './types';

/** Converts a stored assistant and its schedule to the values of the form. */
export function toFormValues(
  agent: Parameters<typeof agentToOutreachForm>[0],
  schedule: Parameters<typeof agentScheduleToOutreachSettings>[0],
): OutreachFormValues {
  const form = agentToOutreachForm(agent);
  const scheduleSettings = agentScheduleToOutreachSettings(schedule);
  return withSwitch({ form, scheduleSettings, isScheduleUnsaved: false }, form.prompt_slots.schedule.enabled);
}

/** Sets the work switch (off while paused), which is saved separately. */
export const withSwitch = (values: OutreachFormValues, enabled: boolean): OutreachFormValues =>
  deepPatch(values, { form: { prompt_slots: { schedule: { enabled } } }, scheduleSettings: { enabled } });
