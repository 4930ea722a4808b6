import type { DeepPartial } from '@/platform/deep-patch';
import type { AgentForm } from '../model/record';
import type { AgentSchedule } from '../model/schedule';
import type { AgentFormValidation } from '../model/validation';

export interface AgentFormViewProps {
  variant?: 'page' | 'embedded';
}
export interface AgentEditorSidebarProps {
  onClose: () => void;
  isLoading?: boolean;
  /** Shown in a bottom sheet. */
  isSheet?: boolean;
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
/** Fields of the ideal customer profile (ICP). */
interface IcpFields {
  countries?: boolean;
  companyTypes?: boolean;
}
export interface AgentIcpSectionProps extends AgentSectionProps {
  hiddenFields?: IcpFields;
  /** Visible but not editable. */
  lockedFields?: IcpFields;
  /** Marks no field as required. */
  relaxRequired?: boolean;
}
export type AgentPrioritySectionProps = Pick<AgentSectionProps, 'form' | 'updateForm' | 'readOnly'>;
export interface AgentContactSectionProps extends AgentSectionProps {
  /** Marks no field as required. */
  optionalFields?: boolean;
}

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
