import type { ProspectCompany } from '../../data/company';

/** Rules for selecting companies and for batch actions. */

type Companies = readonly ProspectCompany[];
type BlockReason = ((company: ProspectCompany) => string | undefined) | undefined;

/** The maximum number of selected companies; null for no limit. */
export const selectionLimit = (maxSelection: number | undefined): number | null =>
  maxSelection === undefined ? null : Math.max(0, Math.floor(maxSelection));

/** Explains that the limit is reached. */
export const queueFullText = (limit: number): string =>
  limit > 0 ? `当前队列名额不足，最多还能选 ${limit} 家` : '当前背调队列已满';

/** Whether a row outside the recycle bin shows a deleted company. */
export const isMarkedDeleted = (company: ProspectCompany, trashMode: boolean): boolean =>
  company.is_deleted === true && !trashMode;

/** Ids of the companies that "select all" includes. */
export const selectable = (companies: Companies, blockReason: BlockReason, trashMode: boolean): number[] =>
  companies
    .filter((company) => !isMarkedDeleted(company, trashMode) && !blockReason?.(company))
    .map(({ id }) => id);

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
  /** The companies belong to the user, not to another member. */
  isOwnScope: boolean;
  canExport: boolean;
  canTrash: boolean;
  canRestore: boolean;
}

/** Returns the available batch actions in display order. */
export function batchActions(rights: BatchRights): BatchAction[] {
  const { trashMode, isLocked, isOwnScope, canExport, canTrash, canRestore } = rights;
  if (isLocked) return [];
  if (trashMode) return canRestore ? ['restore'] : [];
  return [
    ...(canExport ? (['export'] as const) : []),
    ...(isOwnScope ? (['tag', 'joinGroup', 'leaveGroup', 'joinPool', 'quote'] as const) : []),
    ...(isOwnScope && canTrash ? (['trash'] as const) : []),
  ];
}

/** Groups company ids by their group, in list order. */
export function groupBySeaGroup(companies: Companies): Map<number, number[]> {
  const groups = new Map<number, number[]>();
  for (const { id, sea_groups } of companies) {
    const group = sea_groups?.[0]?.id;
    if (group !== undefined) groups.set(group, [...(groups.get(group) ?? []), id]);
  }
  return groups;
}
