let lastId = 0;
/** Returns a new id for `editRequestId` and `analysisRequestId`, which handle each id once. */
export const nextRequestId = (): number => ++lastId;
