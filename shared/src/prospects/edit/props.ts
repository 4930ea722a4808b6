import type { ProspectCompany } from '../data/company';

export interface ProspectCompanyEditFormProps {
  company: ProspectCompany;
  /** Focuses the first field, because the user opened the form here. */
  takesFocus?: boolean;
  onCancel: () => void;
  onSaved: () => void;
}
