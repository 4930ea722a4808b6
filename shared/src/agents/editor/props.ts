import type { DeepPartial } from '@/platform/deep-patch';
import type { AgentForm } from '../model/record';
import type { AgentSchedule } from '../model/schedule';
import type { AgentFormValidation } from '../model/validation';

export interface AgentFormViewProps {
  variant?: 'page' | 'embedded';
}

/** Sections have no state of their own: they show `form` and report each change. */
export interface AgentSectionProps {
  form: AgentForm;
  updateForm: (change: DeepPartial<AgentForm>) => void;
  validation: AgentFormValidation;
  showErrors: boolean;
  readOnly?: boolean;
}
export interface AgentSellerSectionProps extends AgentSectionProps {
  hideCompanyName?: boolean;
  hideMainProducts?: boolean;
}
export interface AgentOptionalSectionProps extends AgentSectionProps {
  /** Fields may stay empty: only those that every agent needs are marked as required. */
  allowsEmpty?: boolean;
}
/** Fields of the ideal customer profile (ICP). */
interface IcpFields {
  countries?: boolean;
  companyTypes?: boolean;
}
export interface AgentIcpSectionProps extends AgentOptionalSectionProps {
  hiddenFields?: IcpFields;
  /** Visible but not editable. */
  lockedFields?: IcpFields;
}
export type AgentPrioritySectionProps = Pick<AgentSectionProps, 'form' | 'updateForm' | 'readOnly'>;

export interface ScheduleSettingsFormProps {
  form: AgentSchedule;
  onChange: (schedule: AgentSchedule) => void;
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
