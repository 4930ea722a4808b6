import type { OrgMemberQuota } from './types';

const grouped = new Intl.NumberFormat('en-US', { maximumFractionDigits: 0 });
/** Rounds the value and groups thousands with commas. */
export const formatNumber = (value: number): string => grouped.format(Math.round(value) || 0);

interface QuotaDisplay {
  usedLabel: string;
  totalLabel: string;
  ratioLabel: string;
  percent: number;
  /** From 90 percent on. */
  isHighUsage: boolean;
  isEnabled: boolean;
}
const NO_QUOTA: QuotaDisplay = {
  usedLabel: '--',
  totalLabel: '--',
  ratioLabel: '0%',
  percent: 0,
  isHighUsage: false,
  isEnabled: false,
};

/** The texts for a member's quota: how many of the organisation's points the member may spend each month. */
export function getQuotaDisplayInfo(quota: OrgMemberQuota | null | undefined): QuotaDisplay {
  const total = quota?.quota_points ?? 0;
  if (quota?.quota_enabled !== true || total <= 0) return NO_QUOTA;
  const used = quota.month_used_points ?? 0;
  const percent = Math.min(100, Math.round((used / total) * 100));
  return {
    usedLabel: formatNumber(used),
    totalLabel: formatNumber(total),
    ratioLabel: `${percent}%`,
    percent,
    isHighUsage: percent >= 90,
    isEnabled: true,
  };
}

/** The texts for the organisation's seats (the accounts that it may have); "--" if their limit is unknown. */
export const getSeatStatsDisplay = (assigned?: number | null, total?: number | null) => ({
  assigned: String(assigned ?? 0),
  remaining: total == null ? '--' : String(Math.max(0, total - (assigned ?? 0))),
});
