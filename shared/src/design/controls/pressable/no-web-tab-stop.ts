/** Props for an element that only a pointer can reach. */
export const noWebTabStop = { tabIndex: -1 } as const;
