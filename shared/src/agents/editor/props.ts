import type { AgentCreateRequest, DeepPartial } from '../model/record';
import type { AgentScheduleUpdate } from '../model/schedule';
import type { AgentFormValidation } from '../model/validation';

export interface CreateAgentViewProps {
  variant?: 'page' | 'embedded';
}
export interface AgentEditorSidebarProps {
  onClose: () => void;
  isLoading?: boolean;
  /** Comes up from the lower edge, over the page. */
  isSheet?: boolean;
}

/** Every section gets values and hands one change out; it keeps no copy. */
export interface AgentSectionProps {
  form: AgentCreateRequest;
  updateCreateForm: (change: DeepPartial<AgentCreateRequest>) => void;
  validation: AgentFormValidation;
  showErrors: boolean;
  readOnly?: boolean;
}
export interface AgentSellerSectionProps extends AgentSectionProps {
  hideCompanyName?: boolean;
  hideMainProducts?: boolean;
}
interface IcpFields {
  countries?: boolean;
  companyTypes?: boolean;
}
export interface AgentIcpSectionProps extends AgentSectionProps {
  hiddenFields?: IcpFields;
  lockedFields?: IcpFields;
  relaxRequired?: boolean;
}
export type AgentPrioritySectionProps = Pick<AgentSectionProps, 'form' | 'updateCreateForm' | 'readOnly'>;
export interface AgentContactSectionProps extends AgentSectionProps {
  /** No field is marked as required. */
  optionalFields?: boolean;
}

export interface ScheduleSettingsFormProps {
  /** Without them it edits the open agent's. */
  form?: AgentScheduleUpdate;
  onChange?: (schedule: AgentScheduleUpdate) => void;
  agentId?: number;
  showErrors?: boolean;
  readOnly?: boolean;
  embedded?: boolean;
}
export interface ScheduleEmailRecipientsInputProps {
  /** Addresses joined by ",". */
  value: string;
  onChange: (value: string) => void;
  disabled?: boolean;
  hasError?: boolean;
}
