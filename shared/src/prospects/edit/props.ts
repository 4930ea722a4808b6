import type { ProspectCompany } from '../data/company';

export interface ProspectCompanyEditFormProps {
  company: ProspectCompany;
  /** The user has pressed for it here: writing goes on in its first field. */
  takesFocus?: boolean;
  onCancel: () => void;
  onSaved: () => void;
}
