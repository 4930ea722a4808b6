let lastId = 0;
/** Returns a new id for `initialEdit` and `initialAnalysis`, which handle each id once. */
export const nextRequestId = (): number => ++lastId;
