export { KbButton } from './KbButton';
export { KbCancelButton } from './KbCancelButton';
export { KbCard, KbCardHeader } from './KbCard';
export { KbDrawer } from './KbDrawer';
export {
  FILES_SEARCH_PLACEHOLDER,
  KB_STORAGE_CHIP_HEIGHT,
  KbFilesTopbar,
  KbStorageChip,
} from './KbFilesTopbar';
export { KB_ICON_NAMES, KB_ICON_SIZE, KbIcon, type KbIconName } from './KbIcon';
export { KbBadge, KbModalError, KbModalNote, KbNoticeStrip, KbStateCard, KbStateInline } from './KbNotices';
export { KbPageHead } from './KbPageHead';
export { KbSkeleton, KbSkeletonStack } from './KbSkeleton';
export { KbTextField } from './KbTextField';
export { kbLayout, kbToneVisual, useKbPalette, type KbTone } from './palette';
