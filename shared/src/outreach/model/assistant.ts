import type { AgentRecord } from '@/agents/model/record';
import type { StoredOutreachPromptSlots } from './form';

/** An agent of type "linkedin_outreach". */
export type OutreachAssistant = AgentRecord<StoredOutreachPromptSlots>;

/** Whether its user lets it work. */
export const isSwitchedOn = ({ schedule_enabled, prompt_slots }: OutreachAssistant): boolean =>
  schedule_enabled ?? prompt_slots?.schedule?.enabled ?? true;
