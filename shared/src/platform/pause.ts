/** To be awaited. */
export const pause = (ms: number): Promise<void> => new Promise((done) => setTimeout(done, ms));
