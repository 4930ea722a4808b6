import { readUtc } from '@/platform/time';
import { monthAndDay } from '@/platform/time/digits';

export const TEAM_TABLE_MIN_WIDTH = 960;
export const TEAM_TABLE_MAX_WIDTH = 1200;

/** The columns of the member table, with share of the width and minimum in pixels. */
const TEAM_MEMBER_TABLE_COLUMN_CONFIG = {
  member: { width: '25%', minWidth: 200 },
  role: { width: '12.5%', minWidth: 120 },
  status: { width: '12.5%', minWidth: 120 },
  quota: { width: '25%', minWidth: 180 },
  join: { width: '12.5%', minWidth: 120 },
  action: { width: '12.5%', minWidth: 120 },
} as const;
export type TeamTableColumn = keyof typeof TEAM_MEMBER_TABLE_COLUMN_CONFIG;

export const getTeamTableColumnProps = (column: TeamTableColumn) => TEAM_MEMBER_TABLE_COLUMN_CONFIG[column];

/** The local date, such as 2025-03-07. */
export function formatJoinDate(text: string | null | undefined): string {
  const date = readUtc(text);
  return date ? `${date.getFullYear()}-${monthAndDay(date)}` : '--';
}
