import type { DeepPartial } from '@/platform/deep-patch';
import type { AgentCreateRequest } from '../model/record';
import type { AgentScheduleUpdate } from '../model/schedule';
import type { AgentFormValidation } from '../model/validation';

export interface CreateAgentViewProps {
  variant?: 'page' | 'embedded';
}

/** Sections store no values: they show `form` and report each change. */
export interface AgentSectionProps {
  form: AgentCreateRequest;
  updateForm: (change: DeepPartial<AgentCreateRequest>) => void;
  validation: AgentFormValidation;
  showErrors: boolean;
  readOnly?: boolean;
}
export interface AgentSellerSectionProps extends AgentSectionProps {
  hideCompanyName?: boolean;
  hideMainProducts?: boolean;
}
/** Fields of the ideal customer profile (ICP). */
interface IcpFields {
  countries?: boolean;
  companyTypes?: boolean;
}
export interface AgentIcpSectionProps extends AgentSectionProps {
  hiddenFields?: IcpFields;
  /** Visible but not editable. No screen uses this yet. */
  lockedFields?: IcpFields;
  /** Does not mark company size and purchased products as required. */
  optionalFields?: boolean;
}
/** For the sections about contacts and about mails. */
export interface AgentContactSectionProps extends AgentSectionProps {
  /** Marks no field as required. */
  optionalFields?: boolean;
}
export type AgentPrioritySectionProps = Pick<AgentSectionProps, 'form' | 'updateForm' | 'readOnly'>;

export interface ScheduleSettingsFormProps {
  form: AgentScheduleUpdate;
  onChange: (schedule: AgentScheduleUpdate) => void;
  /** Null for a new agent. */
  agentId: number | null;
  showErrors?: boolean;
  readOnly?: boolean;
}
export interface ScheduleEmailRecipientsInputProps {
  /** Addresses joined by ",". */
  value: string;
  onChange: (value: string) => void;
  disabled?: boolean;
  hasError?: boolean;
}
