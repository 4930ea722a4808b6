import { sharedPart } from '@/platform/shared-part';
import type {
  AgentIcpSectionProps,
  AgentContactSectionProps,
  AgentPrioritySectionProps,
  AgentSellerSectionProps,
  CreateAgentViewProps,
  ScheduleEmailRecipientsInputProps,
  ScheduleSettingsFormProps,
} from './editor/props';

/** Lazily loaded components for other folders. Importing them from here avoids import cycles and keeps bundles small. */

export const CreateAgentView = sharedPart<CreateAgentViewProps>(
  async () => (await import('./editor/CreateAgentView')).CreateAgentView,
  'fills',
);
export const AgentSellerSection = sharedPart<AgentSellerSectionProps>(
  async () => (await import('./editor/sections/AgentSellerSection')).AgentSellerSection,
);
export const AgentIcpSection = sharedPart<AgentIcpSectionProps>(
  async () => (await import('./editor/sections/AgentIcpSection')).AgentIcpSection,
);
export const AgentPrioritySection = sharedPart<AgentPrioritySectionProps>(
  async () => (await import('./editor/sections/AgentPrioritySection')).AgentPrioritySection,
);
export const AgentContactPolicySection = sharedPart<AgentContactSectionProps>(
  async () => (await import('./editor/sections/AgentContactPolicySection')).AgentContactPolicySection,
);
export const AgentEmailStyleSection = sharedPart<AgentContactSectionProps>(
  async () => (await import('./editor/sections/AgentEmailStyleSection')).AgentEmailStyleSection,
);
export const ScheduleSettingsForm = sharedPart<ScheduleSettingsFormProps>(
  async () => (await import('./editor/schedule/ScheduleSettingsForm')).ScheduleSettingsForm,
);
export const ScheduleEmailRecipientsInput = sharedPart<ScheduleEmailRecipientsInputProps>(
  async () => (await import('./editor/schedule/ScheduleEmailRecipientsInput')).ScheduleEmailRecipientsInput,
);
