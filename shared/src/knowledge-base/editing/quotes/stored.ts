import { pageStore } from '@/core/storage/page-stores';
import type { EditRole } from '../roles';
import { isEmptyDraft, MAX_QUOTES } from './draft';
import type { EditDraft, EditQuote } from './quote';

/** Drafts last as long as the window, highlights on the device. Both are kept for the user who made them. */

const SCHEMA = 1;
const MAX_HIGHLIGHTS = 20;
const draftKey = (owner: string, role: EditRole) => `vostrel.edit.draft.v1.${owner}.${role}`;
const quotesKey = (owner: string, role: EditRole, pagePath: string) =>
  `vostrel.edit.quotes.v1.${owner}.${role}.${pagePath}`;

type Stored = { schema?: unknown; text?: unknown; quotes?: unknown };
function read(store: Storage | null, key: string): Stored {
  try {
    const stored = JSON.parse(store?.getItem(key) ?? 'null') as Stored | null;
    return stored?.schema === SCHEMA ? stored : {};
  } catch {
    return {};
  }
}
function write(store: Storage | null, key: string, value: object | null): void {
  try {
    if (value) store?.setItem(key, JSON.stringify({ schema: SCHEMA, ...value }));
    else store?.removeItem(key);
  } catch {
    // It holds as long as the page is open.
  }
}

const isQuote = (value: unknown): value is EditQuote => {
  const { exact, pagePath, startOffset, endOffset } = (value ?? {}) as Partial<EditQuote>;
  return (
    typeof exact === 'string' &&
    typeof pagePath === 'string' &&
    Number.isFinite(startOffset) &&
    Number.isFinite(endOffset)
  );
};
const quotesIn = ({ quotes }: Stored): EditQuote[] => (Array.isArray(quotes) ? quotes.filter(isQuote) : []);

export function readStoredDraft(owner: string, role: EditRole): EditDraft {
  const stored = read(pageStore('sessionStorage'), draftKey(owner, role));
  const text = typeof stored.text === 'string' ? stored.text : '';
  return { text, quotes: quotesIn(stored).slice(0, MAX_QUOTES) };
}
export function writeStoredDraft(owner: string, role: EditRole, draft: EditDraft): void {
  const { text, quotes } = draft;
  write(pageStore('sessionStorage'), draftKey(owner, role), isEmptyDraft(draft) ? null : { text, quotes });
}

export const readHighlights = (owner: string, role: EditRole, pagePath: string): EditQuote[] =>
  quotesIn(read(pageStore('localStorage'), quotesKey(owner, role, pagePath)));

/** Keeps the newest. */
export const writeHighlights = (
  owner: string,
  role: EditRole,
  pagePath: string,
  quotes: readonly EditQuote[],
): void =>
  write(
    pageStore('localStorage'),
    quotesKey(owner, role, pagePath),
    quotes.length ? { quotes: quotes.slice(-MAX_HIGHLIGHTS) } : null,
  );
