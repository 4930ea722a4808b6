import type { FileLibraryItem } from '@/conversation/library/types';

export const FILE_SELECTION_LIMIT = 5;

/** The uids of the selected files, and a message about the limit. */
export interface Selection {
  uids: ReadonlySet<string>;
  limitNotice: string | null;
}
export const NOTHING_SELECTED: Selection = { uids: new Set(), limitNotice: null };

const FULL = `单次最多选择 ${FILE_SELECTION_LIMIT} 个文件`;

export function toggleSelect({ uids }: Selection, uid: string): Selection {
  if (uids.has(uid)) return { uids: new Set([...uids].filter((other) => other !== uid)), limitNotice: null };
  return uids.size < FILE_SELECTION_LIMIT
    ? { uids: new Set([...uids, uid]), limitNotice: null }
    : { uids, limitNotice: FULL };
}

/** Removes files that are no longer listed: they would count towards the limit and could not be deselected. */
export function keepListed(selection: Selection, items: readonly FileLibraryItem[]): Selection {
  const uids = items.flatMap(({ uid }) => (selection.uids.has(uid) ? [uid] : []));
  return uids.length === selection.uids.size ? selection : { ...selection, uids: new Set(uids) };
}

export const isAllSelected = (uids: ReadonlySet<string>, items: readonly FileLibraryItem[]): boolean =>
  items.length > 0 && items.every(({ uid }) => uids.has(uid));

/** Selects the listed files up to the limit, or deselects all if all are selected. */
export function toggleSelectAll({ uids }: Selection, items: readonly FileLibraryItem[]): Selection {
  if (isAllSelected(uids, items)) return NOTHING_SELECTED;
  return {
    uids: new Set(items.slice(0, FILE_SELECTION_LIMIT).map(({ uid }) => uid)),
    limitNotice: items.length > FILE_SELECTION_LIMIT ? `${FULL}，已选中前 ${FILE_SELECTION_LIMIT} 个` : null,
  };
}
