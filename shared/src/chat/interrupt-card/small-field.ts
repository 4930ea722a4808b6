/** Props for a text field among small rows. */
export const SMALL_FIELD = {
  height: 38,
  paddingVertical: 7,
  paddingHorizontal: 12,
  fontSize: 14,
  borderRadius: 8,
  showLimitLength: false,
} as const;
