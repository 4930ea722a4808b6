export { FOLDER_TAB_CURVE_SIZE, FolderTabCurveShell } from './FolderTabCurveShell';
export { GeneralHorizontalScrollView } from './GeneralHorizontalScrollView';
export { useNearView } from './use-near-view';
