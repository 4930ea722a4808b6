import { sameQuote } from '../quotes/draft';
import type { EditDraft } from '../quotes/quote';
import type { EditRow } from '../rows/row';

/** Separates sent text from text typed in the meantime, so that neither is lost. */

export type RequestContent = Pick<EditDraft, 'text' | 'quotes'>;

/** Removes the sent content from a draft. A text that was changed meanwhile stays complete. */
export function withoutSent(draft: EditDraft, sent: RequestContent): EditDraft {
  const startsWithSent = draft.text.startsWith(sent.text);
  return {
    text: startsWithSent ? draft.text.slice(sent.text.length).trimStart() : draft.text,
    quotes: draft.quotes.filter((quote) => !sent.quotes.some((sentQuote) => sameQuote(sentQuote, quote))),
  };
}

/** Adds a failed or suggested request at the start of a draft. */
export function withRequest(draft: EditDraft, { text, quotes }: RequestContent): EditDraft {
  const others = draft.quotes.filter((quote) => !quotes.some((included) => sameQuote(included, quote)));
  // The same suggestion may already be in the draft.
  const isIncluded = `${draft.text}\n`.startsWith(`${text}\n`);
  return {
    text: isIncluded ? draft.text : [text, draft.text].filter((part) => part.trim()).join('\n'),
    quotes: [...quotes, ...others],
  };
}

/** Returns the text of the latest request if the assistant has not finished it, else null. */
export function unfinishedRequest(rows: readonly EditRow[], isRunning: boolean): string | null {
  const index = rows.findLastIndex(({ kind }) => kind === 'user');
  const request = rows[index];
  if (request?.kind !== 'user') return null;
  const outcome = rows.slice(index + 1);
  const needsNewChat = outcome.some((row) => row.kind === 'commit' && row.action === 'new-chat');
  // An answer may have followed a failed attempt.
  const isInterrupted =
    outcome.findLast(({ kind }) => kind === 'notice' || kind === 'assistant')?.kind === 'notice';
  return isRunning || request.seq === undefined || needsNewChat || isInterrupted ? request.text : null;
}
