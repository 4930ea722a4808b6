export const pause = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms));

/** Time that users need to notice a change. Who presses again sooner means what was there before. */
export const TIME_TO_NOTICE_MS = 1500;
