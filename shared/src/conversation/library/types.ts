/** One file that the service keeps for the user, wherever it came from. */
export interface FileLibraryItem {
  name: string;
  mime?: string | null;
  sizeBytes?: number | null;
  source: 'kb' | 'report' | 'attachment' | 'other';
  location?: string | null;
  chatName?: string | null;
  updatedAt?: string | null;
  kb?: { path?: string | null; kind?: string | null } | null;
  file?: { fileId?: number | null; key?: string | null } | null;
  capabilities?: { download?: boolean } | null;
  [field: string]: unknown;
}
export interface FileLibraryPage {
  items: FileLibraryItem[];
  counts?: Record<string, unknown>;
  facets?: { dirs?: unknown[] };
  usage?: { totalBytes?: number; limitBytes?: number };
  limits?: { maxReferences?: unknown };
  truncated?: boolean;
  warnings?: unknown[];
  scope?: { isAdminView?: boolean; ownerUserId?: string | null };
}
export interface FileLibraryFilters {
  source?: string;
  kind?: string;
  kbKind?: string;
  sort?: string;
  q?: string;
  offset?: number;
  limit?: number;
  domain?: string;
  dir?: string;
  status?: string;
  ownerUserId?: string;
  favoriteOnly?: boolean;
}
export interface RecentChatItem {
  id: number | string;
  name: string;
  updatedAt: string | null;
  fileCount: number | null;
}
