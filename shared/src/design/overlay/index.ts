export { OverlayPortal } from './OverlayPortal';
export { useDialog, type DialogOptions } from './useDialog';
export { useOverlay, type OverlayOptions } from './useOverlay';
export { useFocusTrap, useReturnFocus } from './focus';
export { tabStops } from './tab-stops';
export { keepFocusInPage } from './lost-focus';
export { useBackdropPress } from './useBackdropPress';
export { useFocusWish, type FocusWish } from './useFocusWish';
export { fadeOutCopy } from './fade-out';
