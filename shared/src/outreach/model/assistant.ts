import type { AgentRecord } from '@/agents/model/record';
import type { StoredOutreachPromptSlots } from './form';

/** An agent of type "linkedin_outreach". */
export type OutreachAssistant = AgentRecord<StoredOutreachPromptSlots>;
