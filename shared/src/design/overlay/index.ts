export {
  closeTopmostOverlay,
  countOverlays,
  suspendAutoOpen,
  hasOpenOverlay,
  subscribeToOverlays,
} from './overlay-stack';
export { useAutoOpen } from './useAutoOpen';
export { OverlayPortal } from './OverlayPortal';
export { useDialog, type DialogOptions } from './useDialog';
export { useOverlay, type OverlayOptions } from './useOverlay';
export { useFocusTrap } from './focus-trap';
export { useReturnFocus } from './return-focus';
export { tabStops } from './tab-stops';
export { moveFocus } from './move-focus';
export { restoreLostFocus } from './restore-lost-focus';
export { useBackdropPress } from './useBackdropPress';
export { usePanelFocus, type PanelFocus } from './usePanelFocus';
export { useKeepUncovered } from './use-keep-uncovered';
export { fadeOutCopy } from './fade-out';
export { ignoreSecondClick } from './ignore-second-click';
export { runAfterTyping, isTyping, isTypingInPanel, offerFocus, trackFieldPresses } from './typing';
export { useBackHandler, useBackNavigation } from './back-navigation';
