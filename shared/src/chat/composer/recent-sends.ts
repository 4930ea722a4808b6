export const RECENT_SEND_DEDUPE_MS = 3000;

/** Shared by every composer of the page, by the text without the blanks around it. */
const recentSendDedupeMap = new Map<string, number>();

/** Whether this text was sent a moment ago; if not, it is remembered as sent now. */
export function shouldSkipDuplicateSend(text: string): boolean {
  const key = text.trim();
  if (!key) return false;
  const now = performance.now();
  for (const [sent, at] of recentSendDedupeMap)
    if (now - at >= RECENT_SEND_DEDUPE_MS) recentSendDedupeMap.delete(sent);
  if (recentSendDedupeMap.has(key)) return true;
  recentSendDedupeMap.set(key, now);
  return false;
}
/** A text that was not sent after all may be tried again at once. */
export const forgetSend = (text: string): boolean => recentSendDedupeMap.delete(text.trim());
/** Whoever has stopped an answer may ask the same again at once. */
export const forgetSends = (): void => recentSendDedupeMap.clear();

let autoSendInFlightPrompt: string | null = null;
let autoSendInFlightUntil = 0;

/** Lets one of several quick automatic sends of the same prompt through. */
export function tryAcquireAutoSendLock(prompt: string): boolean {
  const key = prompt.trim();
  const now = performance.now();
  if (autoSendInFlightPrompt === key && now < autoSendInFlightUntil) return false;
  autoSendInFlightPrompt = key;
  autoSendInFlightUntil = now + RECENT_SEND_DEDUPE_MS;
  return true;
}
