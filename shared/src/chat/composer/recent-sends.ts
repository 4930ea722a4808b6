const RECENT_SEND_DEDUPE_MS = 3000;

/** Trimmed texts with the time they were sent; shared by all composers of the page. */
const recentSendDedupeMap = new Map<string, number>();

/** Returns true if the text was sent a moment ago; otherwise records it as sent now. */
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
/** A text that failed to send may be retried at once. */
export const forgetSend = (text: string): boolean => recentSendDedupeMap.delete(text.trim());
/** After stopping an answer, the user may send the same text again at once. */
export const forgetSends = (): void => recentSendDedupeMap.clear();

let autoSendInFlightPrompt: string | null = null;
let autoSendInFlightUntil = 0;

/** Lets only one of several quick automatic sends of the same prompt through. */
export function tryAcquireAutoSendLock(prompt: string): boolean {
  const key = prompt.trim();
  const now = performance.now();
  if (autoSendInFlightPrompt === key && now < autoSendInFlightUntil) return false;
  autoSendInFlightPrompt = key;
  autoSendInFlightUntil = now + RECENT_SEND_DEDUPE_MS;
  return true;
}
