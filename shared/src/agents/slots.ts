import { lazyPart } from '@/platform/lazy-part';
import { defineSlot } from '@/platform/slots';
import type {
  AgentContactSectionProps,
  AgentIcpSectionProps,
  AgentPrioritySectionProps,
  AgentSellerSectionProps,
  CreateAgentViewProps,
  ScheduleEmailRecipientsInputProps,
  ScheduleSettingsFormProps,
} from './editor/props';

/**
 * What rooms of this domain and other domains show of each other, loaded when first drawn. Take it from here and no room
 * waits for another one, nor imports it in a circle.
 */

export const CreateAgentView = defineSlot<CreateAgentViewProps>(
  'agent editor',
  lazyPart(async () => (await import('./editor/CreateAgentView')).CreateAgentView),
  'fills',
);
export const AgentSellerSection = defineSlot<AgentSellerSectionProps>(
  'seller',
  lazyPart(async () => (await import('./editor/sections/AgentSellerSection')).AgentSellerSection),
);
export const AgentIcpSection = defineSlot<AgentIcpSectionProps>(
  'wanted customers',
  lazyPart(async () => (await import('./editor/sections/AgentIcpSection')).AgentIcpSection),
);
export const AgentPrioritySection = defineSlot<AgentPrioritySectionProps>(
  'priorities',
  lazyPart(async () => (await import('./editor/sections/AgentPrioritySection')).AgentPrioritySection),
);
export const AgentContactPolicySection = defineSlot<AgentContactSectionProps>(
  'wanted contacts',
  lazyPart(
    async () => (await import('./editor/sections/AgentContactPolicySection')).AgentContactPolicySection,
  ),
);
export const AgentEmailStyleSection = defineSlot<AgentContactSectionProps>(
  'style of mails',
  lazyPart(async () => (await import('./editor/sections/AgentEmailStyleSection')).AgentEmailStyleSection),
);
export const ScheduleSettingsForm = defineSlot<ScheduleSettingsFormProps>(
  'timetable of an agent',
  lazyPart(async () => (await import('./editor/schedule/ScheduleSettingsForm')).ScheduleSettingsForm),
);
export const ScheduleEmailRecipientsInput = defineSlot<ScheduleEmailRecipientsInputProps>(
  'recipients of results',
  lazyPart(
    async () => (await import('./editor/schedule/ScheduleEmailRecipientsInput')).ScheduleEmailRecipientsInput,
  ),
);
