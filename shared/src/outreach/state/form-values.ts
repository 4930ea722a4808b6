import { deepPatch } from '@/platform/deep-patch';
import { agentToOutreachForm } from '../model/default-form';
import { agentScheduleToOutreachSettings } from '../model/schedule-settings';
import type { OutreachForm } from '../model/form';
import type { OutreachFormValues } from './types';

/** Converts a stored assistant and its schedule to the values of the form. */
export const toFormValues = (
  agent: Parameters<typeof agentToOutreachForm>[0],
  schedule: Parameters<typeof agentScheduleToOutreachSettings>[0],
): OutreachFormValues => ({
  form: agentToOutreachForm(agent),
  scheduleSettings: agentScheduleToOutreachSettings(schedule),
  isScheduleUnsaved: false,
});

/** Returns the form with the assistant switched on, or off (paused). The switch is saved apart from the other fields. */
export const withSwitch = (form: OutreachForm, enabled: boolean): OutreachForm =>
  deepPatch(form, { prompt_slots: { schedule: { enabled } } });
