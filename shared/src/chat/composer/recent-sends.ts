import { composerQuoteKey } from '@/conversation/merge-composer-quotes';
import type { ComposerQuote } from '@/conversation/types';

/** For this long, the same message counts as a double click and is not sent again. */
const RECENT_SEND_DEDUPE_MS = 3000;

/** The messages sent a moment ago; shared by all composers of the page. */
const recentSends = new Set<string>();

/** The same prompt for another company is another message. */
export const sendKeyOf = (text: string, promptQuotes: readonly ComposerQuote[] = []): string =>
  [text.trim(), ...promptQuotes.map(composerQuoteKey)].join(' ');

export const shouldSkipDuplicateSend = (key: string): boolean => recentSends.has(key);
export function rememberSend(key: string): void {
  recentSends.add(key);
  setTimeout(() => recentSends.delete(key), RECENT_SEND_DEDUPE_MS);
}
/** A message that failed may be sent again at once. */
export const forgetSend = (key: string): boolean => recentSends.delete(key);
/** After stopping an answer, the user may send the same message again at once. */
export const forgetSends = (): void => recentSends.clear();
