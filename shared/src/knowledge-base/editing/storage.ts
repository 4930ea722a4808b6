import {
  readItemSync,
  readWindowItemSync,
  writeItemSync,
  writeWindowItemSync,
} from '@/core/storage/page-stores';
import { parseJsonObject } from '@/platform/json-object';
import type { EditQuote } from './quotes/quote';
import { isEmptyDraft, MAX_QUOTES, type EditDraft } from './request/draft';
import type { AcceptedRequest, UnconfirmedRequest } from './request/sent-request';
import type { EditRole } from './roles';

/**
 * Stores drafts, sent requests and highlights on the device, per user. Each window has its own drafts and requests;
 * highlights are shared by all.
 */

const STORAGE_SCHEMA = 1;
const MAX_QUOTES_PER_PAGE = 20;
const draftStorageKey = (owner: string, role: EditRole) => `vostrel.edit.draft.v1.${owner}.${role}`;
const acceptedKey = (owner: string, role: EditRole) => `vostrel.edit.accepted.v1.${owner}.${role}`;
const unconfirmedKey = (owner: string, role: EditRole) => `vostrel.edit.unheard.v1.${owner}.${role}`;
const quotesStorageKey = (owner: string, role: EditRole, pagePath: string) =>
  `vostrel.edit.quotes.v1.${owner}.${role}.${pagePath}`;

type Stored = { schema?: unknown; text?: unknown; quotes?: unknown };
function parse(text: string | null): Stored {
  const stored: Stored | null = parseJsonObject(text);
  return stored?.schema === STORAGE_SCHEMA ? stored : {};
}
const format = (value: object | null): string | null =>
  value && JSON.stringify({ schema: STORAGE_SCHEMA, ...value });

const validQuoteShape = (value: unknown): value is EditQuote => {
  const { exact, lines, pagePath, startOffset, endOffset } = (value ?? {}) as Partial<EditQuote>;
  return (
    typeof exact === 'string' &&
    (lines === undefined || typeof lines === 'string') &&
    typeof pagePath === 'string' &&
    Number.isFinite(startOffset) &&
    Number.isFinite(endOffset)
  );
};
const quotesIn = ({ quotes }: Stored): EditQuote[] =>
  Array.isArray(quotes) ? quotes.filter(validQuoteShape) : [];

function readStoredDraft(owner: string, role: EditRole): EditDraft {
  const stored = parse(readWindowItemSync(draftStorageKey(owner, role)));
  const text = typeof stored.text === 'string' ? stored.text : '';
  return { text, quotes: quotesIn(stored).slice(0, MAX_QUOTES) };
}
function writeStoredDraft(owner: string, role: EditRole, draft: EditDraft): void {
  const { text, quotes } = draft;
  writeWindowItemSync(draftStorageKey(owner, role), format(isEmptyDraft(draft) ? null : { text, quotes }));
}

/** The stored form of an `AcceptedRequest`. */
interface StoredAccepted {
  sent: EditDraft;
  sessionId: string | null;
  message: Pick<AcceptedRequest, 'text' | 'time' | 'after'>;
}

/** Reads and writes a user's drafts and sent requests, by role. */
export const requestStorageOf = (owner: string) => ({
  readDraft: (role: EditRole) => readStoredDraft(owner, role),
  writeDraft: (role: EditRole, draft: EditDraft) => writeStoredDraft(owner, role, draft),
  readAccepted(role: EditRole): AcceptedRequest | null {
    const stored = parseJsonObject(readWindowItemSync(acceptedKey(owner, role))) as StoredAccepted | null;
    return stored && { sent: stored.sent, sessionId: stored.sessionId, ...stored.message };
  },
  writeAccepted(role: EditRole, request: AcceptedRequest | null): void {
    if (!request) return writeWindowItemSync(acceptedKey(owner, role), null);
    const { sent, sessionId, text, time, after } = request;
    const stored: StoredAccepted = { sent, sessionId, message: { text, time, after } };
    writeWindowItemSync(acceptedKey(owner, role), JSON.stringify(stored));
  },
  readUnconfirmed: (role: EditRole) =>
    parseJsonObject(readWindowItemSync(unconfirmedKey(owner, role))) as UnconfirmedRequest | null,
  writeUnconfirmed: (role: EditRole, request: UnconfirmedRequest | null) =>
    writeWindowItemSync(unconfirmedKey(owner, role), request && JSON.stringify(request)),
});
export type RequestStorage = ReturnType<typeof requestStorageOf>;

export const readStoredQuotes = (owner: string, role: EditRole, pagePath: string): EditQuote[] =>
  quotesIn(parse(readItemSync('localStorage', quotesStorageKey(owner, role, pagePath))));

/** Stores the newest quotes up to the limit. */
export const writeStoredQuotes = (
  owner: string,
  role: EditRole,
  pagePath: string,
  quotes: readonly EditQuote[],
): void =>
  writeItemSync(
    'localStorage',
    quotesStorageKey(owner, role, pagePath),
    format(quotes.length ? { quotes: quotes.slice(-MAX_QUOTES_PER_PAGE) } : null),
  );
