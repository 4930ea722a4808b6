import { EMPTY_PROSPECT_ADVANCED_FILTER, type ProspectAdvancedFilter } from '@/prospects/filter/model';

/** How somebody looks at companies. It stays when they turn to another audience. */
export interface View {
  search: string;
  filter: ProspectAdvancedFilter;
  isSelecting: boolean;
  isIntroClosed: boolean;
  areChipsOpen: boolean;
  /** Null until somebody has drawn the panel wider or narrower. */
  panelWidth: number | null;
}
export const FIRST_VIEW: View = {
  search: '',
  filter: EMPTY_PROSPECT_ADVANCED_FILTER,
  isSelecting: false,
  isIntroClosed: false,
  areChipsOpen: false,
  panelWidth: null,
};
