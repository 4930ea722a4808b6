/** z-index values, lowest first. */
export const Layer = {
  base: 0,
  docked: 10,
  modal: 1000,
  sheet: 1100,
  popover: 1200,
  loading: 2000,
  overlay: 3000,
  toast: 10000,
  tooltip: 10100,
} as const;
