import type { ProspectCompany } from '../../data/company';

/** Who may be ticked, and what can be done with those that are. */

type Companies = readonly ProspectCompany[];
type BlockReason = ((company: ProspectCompany) => string | undefined) | undefined;

/** The most that may be ticked; null for no limit. */
export const selectionLimit = (maxSelection: number | undefined): number | null =>
  maxSelection === undefined ? null : Math.max(0, Math.floor(maxSelection));

/** Why nothing more may be ticked. */
export const queueFullText = (limit: number): string =>
  limit > 0 ? `当前队列名额不足，最多还能选 ${limit} 家` : '当前背调队列已满';

/** Whether the row stands for a company in the recycle bin, seen from outside. */
export const isShownDeleted = (company: ProspectCompany, trashMode: boolean): boolean =>
  company.is_deleted === true && !trashMode;

/** The companies that "all" means. */
export const selectable = (companies: Companies, blockReason: BlockReason, trashMode: boolean): number[] =>
  companies
    .filter((company) => !isShownDeleted(company, trashMode) && !blockReason?.(company))
    .map(({ id }) => id);

/** The ticked ids after "all" was pressed, and whether some found no room. */
export function tickAll(
  candidates: readonly number[],
  ticked: readonly number[],
  limit: number | null,
): { ids: readonly number[]; isOverLimit: boolean } {
  const known = new Set(ticked);
  const missing = candidates.filter((id) => !known.has(id));
  if (!missing.length) {
    const gone = new Set(candidates);
    return { ids: ticked.filter((id) => !gone.has(id)), isOverLimit: false };
  }
  const room = limit === null ? Infinity : Math.max(limit - ticked.length, 0);
  return { ids: [...ticked, ...missing.slice(0, room)], isOverLimit: missing.length > room };
}

export type BatchAction =
  | 'export'
  | 'tag'
  | 'joinGroup'
  | 'leaveGroup'
  | 'joinPool'
  | 'quote'
  | 'trash'
  | 'restore';

interface BatchRights {
  trashMode: boolean;
  isLocked: boolean;
  /** The companies are the user's, not another member's. */
  isOwnScope: boolean;
  mayExport: boolean;
  canTrash: boolean;
  canRestore: boolean;
}

/** In the order of the bar. Nothing is offered that would do nothing. */
export function batchActions(rights: BatchRights): BatchAction[] {
  const { trashMode, isLocked, isOwnScope, mayExport, canTrash, canRestore } = rights;
  if (isLocked) return [];
  if (trashMode) return canRestore ? ['restore'] : [];
  return [
    ...(mayExport ? (['export'] as const) : []),
    ...(isOwnScope ? (['tag', 'joinGroup', 'leaveGroup', 'joinPool', 'quote'] as const) : []),
    ...(isOwnScope && canTrash ? (['trash'] as const) : []),
  ];
}

/** Companies by the group that they are in, in the order of the list. */
export function byGroup(companies: Companies): Map<number, number[]> {
  const groups = new Map<number, number[]>();
  for (const { id, sea_groups } of companies) {
    const group = sea_groups?.[0]?.id;
    if (group !== undefined) groups.set(group, [...(groups.get(group) ?? []), id]);
  }
  return groups;
}
