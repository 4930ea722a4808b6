import type { ToastType } from '@/platform/toast';
import type { SeaGroupMembersResult } from '../../data/sea-group';

/** The arguments of `showGlobalToast` after companies were added to a group. `added` includes `moved`. */
export function getJoinResultToast(
  name: string,
  { added, moved, skipped }: Pick<SeaGroupMembersResult, 'added' | 'moved' | 'skipped'>,
): [text: string, type: ToastType] {
  if (!added && skipped) return [`选中的公司均已在「${name}」`, 'info'];
  if (moved && skipped)
    return [`已移至「${name}」：新增 ${added} 家，转移 ${moved} 家，跳过 ${skipped} 家`, 'success'];
  if (moved) return [`已移至「${name}」：新增 ${added} 家，其中转移 ${moved} 家`, 'success'];
  if (skipped) return [`已加入「${name}」：新增 ${added} 家，跳过 ${skipped} 家`, 'success'];
  return [`已将 ${added} 家公司加入「${name}」`, 'success'];
}
