import type { ProspectCompany } from '../data/company';
import type { ProspectSeaGroup } from '../data/sea-group';
import type { ProspectTag } from '../data/tag';
import type { ProspectAdvancedFilter } from './model';

interface EditedQuickFilter {
  tagId: number;
  name: string;
  criteria: ProspectAdvancedFilter;
}

/** Where the choices of a filter come from. */
export interface FilterSources {
  /** Countries and sizes are theirs. */
  filterOptionCompanies?: readonly ProspectCompany[];
  availableTags?: readonly ProspectTag[];
  seaGroups?: readonly ProspectSeaGroup[];
}

export interface CustomerProspectFilterModalProps extends FilterSources {
  visible: boolean;
  onClose: () => void;
  initialCriteria?: ProspectAdvancedFilter;
  onApply?: (filter: ProspectAdvancedFilter) => void;
  mode?: 'filter' | 'editQuickFilter';
  editTag?: ProspectTag | null;
  /** False: it was not saved, and the dialog stays with what was typed. */
  onSaveQuickFilter?: (edited: EditedQuickFilter) => Promise<boolean>;
}
