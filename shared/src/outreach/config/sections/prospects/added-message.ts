import type { ToastType } from '@/platform/toast';
import type { SeaGroupMembersResult } from '@/prospects/data/sea-group';

/** Appends "公海" to a group's name unless it already ends with it. */
export function formatSeaGroupTitle(group: string): string {
  const name = group.trim();
  return name.endsWith('公海') ? name : `${name}公海`;
}

/** The toast after adding companies to a group. Companies moved from another group count as added. */
export function formatAddedMessage(
  name: string,
  { added, skipped }: Pick<SeaGroupMembersResult, 'added' | 'skipped'>,
): [text: string, type: ToastType] {
  if (!added && skipped) return [`选中的潜客均已在「${name}」`, 'warning'];
  if (skipped) return [`已添加到「${name}」：新增 ${added} 个，跳过 ${skipped} 个`, 'success'];
  return [`已将 ${added} 个潜客添加到「${name}」`, 'success'];
}
