import { formatCount } from '@/platform/format-count';
import type { Points, PointsDetail, PointsFlow } from './api';

const BACKGROUND_CHECK_BIZ_GROUP = 20;
const PROSPECT_IMPORT_FLOW_TITLE = '批量导入潜客';

export function parsePointsValue(value: Points): number {
  const number = Number(value ?? 0);
  return Number.isFinite(number) ? number : 0;
}

/** "+1,200", "-35", "0". */
export function formatPointsDelta(value: Points): string {
  const change = parsePointsValue(value);
  return `${change > 0 ? '+' : ''}${formatCount(change)}`;
}

/** Whether the entry had a price before a discount; it can be 0. */
export const hasOriginalPoints = (value: Points): boolean => value !== null && value !== undefined;

const isProspectImportDetailLine = ({ title }: PointsDetail): boolean =>
  title?.trim().startsWith('批量导入') ?? false;

export function resolveCreditDetailTitle({
  title,
  points_details,
}: Pick<PointsFlow, 'title' | 'points_details'>): string {
  const lines = points_details ?? [];
  if (lines.some(({ biz_group }) => Number(biz_group) === BACKGROUND_CHECK_BIZ_GROUP)) return '公司背调';
  return title?.trim() || (lines.some(isProspectImportDetailLine) ? PROSPECT_IMPORT_FLOW_TITLE : '');
}
