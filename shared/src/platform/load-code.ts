import { pause } from './pause';

/** Whether an error means that code or styles could not be loaded. Covers the messages of all browsers and of Vite. */
export const isMissingCode = (failure: unknown): boolean =>
  /dynamically imported module|Importing a module script|preload CSS/.test(String(failure));

/** Delay before the second request: a connection that is being re-established loses the first. */
const SECOND_REQUEST_AFTER_MS = 400;

/**
 * Loads code, and once more if a request was lost. The browser then requests the missing script again, also one that the
 * code imports.
 */
export async function loadCode<Value>(load: () => Promise<Value>): Promise<Value> {
  try {
    return await load();
  } catch (error) {
    if (!isMissingCode(error)) throw error;
    await pause(SECOND_REQUEST_AFTER_MS);
    return load();
  }
}
