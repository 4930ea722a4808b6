/** Props for an element that is no tab stop, because its parent handles the keys. */
export const noWebTabStop = { tabIndex: -1 } as const;
