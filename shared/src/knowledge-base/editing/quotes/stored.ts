import {
  readItemSync,
  readWindowItemSync,
  writeItemSync,
  writeWindowItemSync,
} from '@/core/storage/page-stores';
import { parseJsonObject } from '@/platform/json-object';
import type { EditRole } from '../roles';
import { isEmptyDraft, MAX_QUOTES } from './draft';
import type { EditDraft, EditQuote } from './quote';

/** Stores drafts and highlights on the device, per user. Each window has its own draft; highlights are shared by all. */

const STORAGE_SCHEMA = 1;
const MAX_QUOTES_PER_PAGE = 20;
const draftStorageKey = (owner: string, role: EditRole) => `vostrel.edit.draft.v1.${owner}.${role}`;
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

export function readStoredDraft(owner: string, role: EditRole): EditDraft {
  const stored = parse(readWindowItemSync(draftStorageKey(owner, role)));
  const text = typeof stored.text === 'string' ? stored.text : '';
  return { text, quotes: quotesIn(stored).slice(0, MAX_QUOTES) };
}
export function writeStoredDraft(owner: string, role: EditRole, draft: EditDraft): void {
  const { text, quotes } = draft;
  writeWindowItemSync(draftStorageKey(owner, role), format(isEmptyDraft(draft) ? null : { text, quotes }));
}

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
