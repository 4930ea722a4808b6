import { sameQuote } from '../quotes/draft';
import type { EditDraft } from '../quotes/quote';
import type { EditRow } from '../rows/row';

/** What is sent and what is typed meanwhile must not be mixed up, and neither may be lost. */

export type Sent = Pick<EditDraft, 'text' | 'quotes'>;

/** The draft without what has been sent. A text that was changed meanwhile stays whole. */
export function withoutSent(draft: EditDraft, sent: Sent): EditDraft {
  const isLonger = draft.text.startsWith(sent.text);
  return {
    text: isLonger ? draft.text.slice(sent.text.length).trimStart() : draft.text,
    quotes: draft.quotes.filter((quote) => !sent.quotes.some((one) => sameQuote(one, quote))),
  };
}

/** The draft with a request in front that came to nothing, or that is proposed. */
export function withRequest(draft: EditDraft, { text, quotes }: Sent): EditDraft {
  const others = draft.quotes.filter((quote) => !quotes.some((one) => sameQuote(one, quote)));
  // The same button may have proposed it already.
  const isThere = `${draft.text}\n`.startsWith(`${text}\n`);
  return {
    text: isThere ? draft.text : [text, draft.text].filter((one) => one.trim()).join('\n'),
    quotes: [...quotes, ...others],
  };
}

/** The latest request, as it was sent, unless the assistant has finished it. */
export function unfinishedRequest(rows: readonly EditRow[], isRunning: boolean): string | null {
  const at = rows.findLastIndex(({ kind }) => kind === 'user');
  const request = rows[at];
  if (request?.kind !== 'user') return null;
  const outcome = rows.slice(at + 1);
  const isRefused = outcome.some((row) => row.kind === 'commit' && row.action === 'new-chat');
  // An attempt that failed may have been followed by an answer.
  const isCutShort =
    outcome.findLast(({ kind }) => kind === 'notice' || kind === 'assistant')?.kind === 'notice';
  return isRunning || request.seq === undefined || isRefused || isCutShort ? request.text : null;
}
