export { GeneralPopover, type GeneralPopoverProps } from './GeneralPopover';
export { buildPlacement, getOppositeSide, splitPlacement, type PopoverPlacement } from './placement';
export { clampPosition, getPosition, type AnchorRect } from './position';
export { usePlacement } from './usePlacement';
export { usePresence } from './usePresence';
