/** Decides which entries the toolbar above the list has. */

interface ToolbarInputs {
  inChatCard: boolean;
  pickerMode: boolean;
  trashMode: boolean;
  readOnly: boolean;
  isLocked: boolean;
  isSelecting: boolean;
  isPhone: boolean;
  canExport: boolean;
  hasCompanies: boolean;
  /** A search or filter is active. */
  isFiltered: boolean;
  canSearch: boolean;
  canFilter: boolean;
  canImport: boolean;
  canOpenTrash: boolean;
  canCloseTrash: boolean;
}

type ToolbarEntry =
  | 'back'
  | 'batch'
  | 'import'
  | 'trash'
  | 'search'
  | 'sort'
  | 'export'
  | 'phoneExport'
  | 'filter';
export type ToolbarEntries = Readonly<Record<ToolbarEntry, boolean>> & {
  showsToolbar: boolean;
  showsChips: boolean;
};

export function toolbarEntries(inputs: ToolbarInputs): ToolbarEntries {
  const { inChatCard, pickerMode, trashMode, readOnly, isLocked, isSelecting, isPhone } = inputs;
  const showsToolbar =
    (inChatCard && (inputs.canSearch || inputs.canFilter)) ||
    inputs.hasCompanies ||
    inputs.isFiltered ||
    trashMode ||
    pickerMode ||
    inputs.canOpenTrash ||
    inputs.canCloseTrash;
  const showsLeft = showsToolbar && !readOnly && !isSelecting;
  const canExport = showsToolbar && inputs.canExport && !readOnly && !trashMode;
  return {
    showsToolbar,
    showsChips: inputs.canFilter && (showsToolbar || !readOnly),
    back: showsLeft && trashMode && inputs.canCloseTrash,
    batch: showsLeft && !isLocked,
    import: showsLeft && !trashMode && !isLocked && inputs.canImport,
    trash: showsLeft && !trashMode && inputs.canOpenTrash,
    search: showsToolbar && inputs.canSearch,
    sort: showsToolbar && !trashMode && !pickerMode,
    export: canExport && !pickerMode && !isPhone,
    phoneExport: canExport && isPhone && !isSelecting && !isLocked,
    filter: showsToolbar && isPhone && inputs.canFilter,
  };
}

const GAP = 8;
const MIN_SEARCH_WIDTH = 220;

/**
 * Whether import and recycle bin are moved into a menu to make room for the search box. Widths in px, 0 until
 * measured.
 */
export const foldsEntries = (list: number, buttons: number, tools: number): boolean =>
  list > 0 && buttons > 0 && list < buttons + tools + 2 * GAP + MIN_SEARCH_WIDTH;
