/** Props for an element that cannot be reached with the Tab key, because its parent handles the keys. */
export const noWebTabStop = { tabIndex: -1 } as const;
