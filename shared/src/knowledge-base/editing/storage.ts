import {
  readItemSync,
  readWindowItemSync,
  writeItemSync,
  writeWindowItemSync,
} from '@/core/storage/page-stores';
import { randomUuid } from '@/core/random-id';
import { parseJsonObject } from '@/platform/json-object';
import type { EditQuote } from './quotes/quote';
import { isEmptyDraft, type EditDraft } from './request/draft';
import type { SendTicket } from './request/send-ticket';
import type { EditRole } from './roles';

/**
 * Stores drafts, sent requests and highlights on the device, by the owner of the knowledge base. Requests and
 * highlights are shared by all windows. Each window has its own drafts, of which a new window starts with copies.
 */

const STORAGE_SCHEMA = 1;
const MAX_QUOTES_PER_PAGE = 20;
const draftKeyPrefix = (owner: string) => `vostrel.edit.draft.v1.${owner}.`;
const draftStorageKey = (owner: string, role: EditRole) => draftKeyPrefix(owner) + role;
const ticketsKey = (owner: string, role: EditRole) => `vostrel.edit.sent.v1.${owner}.${role}`;
const quotesStorageKey = (owner: string, role: EditRole, pagePath: string) =>
  `vostrel.edit.quotes.v1.${owner}.${role}.${pagePath}`;

type Stored = Partial<Record<'schema' | 'id' | 'text' | 'quotes' | 'returned' | 'tickets', unknown>>;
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
  const returned = Array.isArray(stored.returned) ? (stored.returned as SendTicket[]) : [];
  return { text, quotes: quotesIn(stored), ...(returned.length ? { returned } : {}) };
}

/** The id of this window's draft, which copies in other windows share; undefined if there is none. */
const draftIdOf = (key: string) => parse(readItemSync('sessionStorage', key)).id;
function writeStoredDraft(owner: string, role: EditRole, draft: EditDraft): void {
  const key = draftStorageKey(owner, role);
  const id = draftIdOf(key) ?? randomUuid();
  writeWindowItemSync(key, format(isEmptyDraft(draft) ? null : { ...draft, id }));
}

/**
 * Takes over what another window has done with its copy of this window's draft, and calls `onChange`. Otherwise both windows
 * could send the same draft.
 */
function onDraftChangedElsewhere(owner: string, onChange: () => void): void {
  window.addEventListener('storage', ({ key, oldValue, newValue }) => {
    if (!key?.startsWith(draftKeyPrefix(owner))) return;
    const id = draftIdOf(key);
    // A draft that was sent or deleted has no new value.
    const changedId = parse(newValue ?? oldValue).id;
    if (id === undefined || id !== changedId) return;
    writeItemSync('sessionStorage', key, newValue ?? '');
    onChange();
  });
}

const ticketsIn = (text: string | null): readonly SendTicket[] => {
  const { tickets } = parse(text);
  return Array.isArray(tickets) ? (tickets as SendTicket[]) : [];
};

/** Reads and writes a user's drafts and sent requests, by role. */
export const requestStorageOf = (owner: string) => ({
  readDraft: (role: EditRole) => readStoredDraft(owner, role),
  writeDraft: (role: EditRole, draft: EditDraft) => writeStoredDraft(owner, role, draft),
  readTickets: (role: EditRole) => ticketsIn(readItemSync('localStorage', ticketsKey(owner, role))),
  writeTickets: (role: EditRole, tickets: readonly SendTicket[]) =>
    writeItemSync('localStorage', ticketsKey(owner, role), format(tickets.length ? { tickets } : null)),
  onDraftChangedElsewhere: (onChange: () => void) => onDraftChangedElsewhere(owner, onChange),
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
