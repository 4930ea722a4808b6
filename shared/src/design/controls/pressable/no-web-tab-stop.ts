/** Spread on an element that must not take the focus by itself: its parent handles the keys. */
export const noWebTabStop = { tabIndex: -1 } as const;
