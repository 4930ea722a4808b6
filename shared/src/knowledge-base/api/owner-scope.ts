import type { Query, QueryValue } from '@/core/http';
import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
import { parseJsonObject } from '@/platform/json-object';
import { textOrNull } from '@/platform/read-value';

/** The owner of the open knowledge base, if it is not the signed-in user. Set only by code outside the client. */
interface KbOwnerScope {
  userId: string;
  name: string | null;
  username: string | null;
  isAdminView: boolean;
  canEdit: boolean;
}

const KEY = 'sable-wren:kb-owner-scope';
type Page = { __VOSTREL_KB_OWNER_SCOPE__?: unknown };
const page = (): Page => globalThis as Page;

function normalized(value: unknown): KbOwnerScope | null {
  if (typeof value !== 'object' || value === null) return null;
  const fields = value as Record<string, unknown>;
  const userId = textOrNull(fields['userId'])?.trim();
  if (!userId) return null;
  return {
    userId,
    name: textOrNull(fields['name']),
    username: textOrNull(fields['username']),
    isAdminView: fields['isAdminView'] === true,
    canEdit: fields['canEdit'] !== false,
  };
}

/** Not cached, because it can change at any time. */
const getKnowledgeBaseOwnerScope = (): KbOwnerScope | null =>
  normalized(page().__VOSTREL_KB_OWNER_SCOPE__) ??
  normalized(parseJsonObject(readItemSync('sessionStorage', KEY)));

export const getKnowledgeBaseOwnerUserId = (): string | undefined => getKnowledgeBaseOwnerScope()?.userId;

export function setKnowledgeBaseOwnerScope(value: Partial<KbOwnerScope> | null): void {
  const scope = normalized(value);
  page().__VOSTREL_KB_OWNER_SCOPE__ = scope;
  writeItemSync('sessionStorage', KEY, scope && JSON.stringify(scope));
}
export const clearKnowledgeBaseOwnerScope = (): void => setKnowledgeBaseOwnerScope(null);

/** Query parameters; null and undefined are not sent. */
export type KbQuery = Record<string, QueryValue | null | undefined>;

/** Adds the owner to a query; undefined when the result would be empty. */
export function withKnowledgeBaseOwner(query: KbQuery = {}): Query | undefined {
  const all: KbQuery = { ...query, ownerUserId: getKnowledgeBaseOwnerUserId() };
  const present = Object.entries(all).flatMap(([name, value]) => (value == null ? [] : [[name, value]]));
  return present.length ? Object.fromEntries(present) : undefined;
}
