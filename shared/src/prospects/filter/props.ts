import type { ProspectCompany } from '../data/company';
import type { ProspectSeaGroup } from '../data/sea-group';
import type { ProspectTag } from '../data/tag';
import type { ProspectAdvancedFilter } from './model';

/** Data for the options of a filter. */
export interface FilterSources {
  /** Their countries and sizes are offered. */
  filterOptionCompanies?: readonly ProspectCompany[];
  availableTags?: readonly ProspectTag[];
  seaGroups?: readonly ProspectSeaGroup[];
}

export interface CustomerProspectFilterModalProps extends FilterSources {
  initialFilter: ProspectAdvancedFilter;
  onApply: (filter: ProspectAdvancedFilter) => void;
  onClose: () => void;
}
