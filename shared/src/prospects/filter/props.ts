import type { ProspectCompany } from '../data/company';
import type { ProspectSeaGroup } from '../data/sea-group';
import type { ProspectTag } from '../data/tag';
import type { ProspectAdvancedFilter } from './model';

/** The editable parts of a saved filter. */
export interface QuickFilter {
  name: string;
  filter: ProspectAdvancedFilter;
}

/** Data for the options of a filter. */
export interface FilterSources {
  /** Their countries and sizes are offered. */
  filterOptionCompanies?: readonly ProspectCompany[];
  availableTags?: readonly ProspectTag[];
  seaGroups?: readonly ProspectSeaGroup[];
}

export interface CustomerProspectFilterModalProps extends FilterSources {
  visible: boolean;
  onClose: () => void;
  initialFilter?: ProspectAdvancedFilter;
  onApply?: (filter: ProspectAdvancedFilter) => void;
  mode?: 'filter' | 'editQuickFilter';
  /** The saved filter to edit, as it was when the dialog opened: a newer version would reset the draft. */
  editTag?: ProspectTag | null;
  /** Returns false if saving failed; the dialog then stays open. */
  onSaveQuickFilter?: (edited: QuickFilter) => Promise<boolean>;
}
