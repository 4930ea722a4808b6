export { OverlayPortal } from './OverlayPortal';
export { useDialog, type DialogOptions } from './useDialog';
export { useOverlay, type OverlayOptions } from './useOverlay';
export { tabStops, useFocusTrap, useReturnFocus } from './focus';
export { useBackdropPress } from './useBackdropPress';
