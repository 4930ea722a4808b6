export { FOLDER_TAB_CURVE_SIZE, FolderTabCurveShell } from './FolderTabCurveShell';
export {
  GeneralHorizontalScrollView,
  type GeneralHorizontalScrollViewProps,
} from './GeneralHorizontalScrollView';
export { useNearView } from './use-near-view';
