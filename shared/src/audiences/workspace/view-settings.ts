import { EMPTY_PROSPECT_ADVANCED_FILTER, type ProspectAdvancedFilter } from '@/prospects/filter/model';

/** The user's display settings. They are kept when another audience is opened. */
export interface ViewSettings {
  search: string;
  filter: ProspectAdvancedFilter;
  isSelecting: boolean;
  isIntroClosed: boolean;
  areChipsOpen: boolean;
  /** Null until the user has resized the panel. */
  panelWidth: number | null;
}
export const DEFAULT_VIEW: ViewSettings = {
  search: '',
  filter: EMPTY_PROSPECT_ADVANCED_FILTER,
  isSelecting: false,
  isIntroClosed: false,
  areChipsOpen: false,
  panelWidth: null,
};
