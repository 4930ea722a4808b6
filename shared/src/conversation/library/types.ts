/** A file that the service stores for the user, from any source. */
export interface FileLibraryItem {
  /** The unique id within the library. */
  uid: string;
  name: string;
  mime?: string | null;
  sizeBytes?: number | null;
  updatedAt?: string | null;
  source: 'kb' | 'report' | 'attachment' | 'other';
  /** The import status; only for files of the knowledge base. */
  status?: string | null;
  location?: string | null;
  chatName?: string | null;
  chatId?: number | string | null;
  isFavorite?: boolean | null;
  kb?: { path?: string | null; kind?: string | null; domain?: string | null } | null;
  file?: {
    fileId?: number | null;
    key?: string | null;
    /** "tendata" for customs records. */
    type?: string | null;
    tendataId?: number | string | null;
  } | null;
  capabilities?: {
    reference?: boolean;
    referenceBlockedReason?: string | null;
    preview?: boolean;
    /** Absent means allowed. */
    download?: boolean;
    openChat?: boolean;
    favorite?: boolean;
  } | null;
}
/** The number of entries per filter. */
export interface FileLibraryCounts {
  all?: number;
  kb?: number;
  report?: number;
  attachment?: number;
  other?: number;
  favorite?: number;
  kbKind?: { page?: number; image?: number; resource?: number; upload?: number };
}
/** A folder by which the knowledge base's files can be filtered. */
export interface FileDirFacet {
  path: string;
  name: string;
  count: number;
  kind: 'site' | 'dir' | 'upload' | (string & {});
}
export interface FileLibraryReply {
  items: FileLibraryItem[];
  counts?: FileLibraryCounts;
  facets?: { dirs?: FileDirFacet[] };
  usage?: { totalBytes?: number; limitBytes?: number };
  limits?: { maxReferences?: unknown };
  truncated?: boolean;
  warnings?: { source?: string; reason?: string }[];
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
