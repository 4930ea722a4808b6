export type AgentSectionKey = 'seller' | 'icp' | 'contact_policy' | 'email_style';

/** What an agent's form lacks. */
export interface AgentFormValidation {
  isValid: boolean;
  fieldErrors: Record<string, boolean>;
  sectionErrors: Partial<Record<AgentSectionKey, boolean>>;
  firstErrorSection: AgentSectionKey | null;
}
