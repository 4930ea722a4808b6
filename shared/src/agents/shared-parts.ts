import { sharedPart } from '@/platform/shared-part';
import type {
  AgentIcpSectionProps,
  AgentOptionalSectionProps,
  AgentPrioritySectionProps,
  AgentSellerSectionProps,
  AgentFormViewProps,
  ScheduleEmailRecipientsInputProps,
  ScheduleSettingsFormProps,
} from './editor/props';

/** Lazily loaded components for other folders. Importing them from here avoids import cycles and keeps bundles small. */

export const AgentFormView = sharedPart<AgentFormViewProps>(
  async () => (await import('./editor/AgentFormView')).AgentFormView,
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
export const AgentContactPolicySection = sharedPart<AgentOptionalSectionProps>(
  async () => (await import('./editor/sections/AgentContactPolicySection')).AgentContactPolicySection,
);
export const AgentEmailStyleSection = sharedPart<AgentOptionalSectionProps>(
  async () => (await import('./editor/sections/AgentEmailStyleSection')).AgentEmailStyleSection,
);
export const ScheduleSettingsForm = sharedPart<ScheduleSettingsFormProps>(
  async () => (await import('./editor/schedule/ScheduleSettingsForm')).ScheduleSettingsForm,
);
export const ScheduleEmailRecipientsInput = sharedPart<ScheduleEmailRecipientsInputProps>(
  async () => (await import('./editor/schedule/ScheduleEmailRecipientsInput')).ScheduleEmailRecipientsInput,
);
