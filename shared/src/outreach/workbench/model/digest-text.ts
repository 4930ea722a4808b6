import type { OutreachPlanSection } from '../../model/daily-digest';

const HANDOFF_TITLE_PREFIX = '收到回复！';

export const handoffTitle = (title: string): string =>
  title.startsWith(HANDOFF_TITLE_PREFIX) ? title : HANDOFF_TITLE_PREFIX + title;

interface SummarySegment {
  text: string;
  isStrong: boolean;
}
/** Splits a text at the given terms. Where several match at the same position, the first in the list wins. */
export function splitSummaryByTerms(text: string, terms: readonly string[]): SummarySegment[] {
  const nonEmptyTerms = terms.filter(Boolean);
  if (!text) return [];
  if (!nonEmptyTerms.length) return [{ text, isStrong: false }];
  const pattern = nonEmptyTerms.map((term) => term.replace(/[$()*+.?[\\\]^{|}]/g, String.raw`\$&`)).join('|');
  return text
    .split(new RegExp(`(${pattern})`))
    .filter(Boolean)
    .map((piece) => ({ text: piece, isStrong: nonEmptyTerms.includes(piece) }));
}
export const buildPlanSummarySegments = ({ summary, company_names }: OutreachPlanSection): SummarySegment[] =>
  splitSummaryByTerms(summary?.trim() ?? '', company_names ?? []);

/** Heights of everything around the summaries in the plan column. */
const COLUMN_CHROME_PX = 54;
const TIER_GAP_PX = 6;
const CARD_CHROME_PX = 102;
/** As in `summary.module.css`. */
const DEFAULT_LINE_HEIGHT_PX = 22;

/**
 * The number of lines that each plan card shows before "展开全文", so that the plan column is as high as the metrics. The
 * featured card is above a row of the others.
 */
export function resolvePlanSummaryLines({
  compact,
  metricsHeight,
  hasFeaturedCard,
  otherCardCount,
}: {
  compact: boolean;
  metricsHeight: number;
  hasFeaturedCard: boolean;
  otherCardCount: number;
}): number {
  if (compact) return 4;
  const hasTwoTiers = hasFeaturedCard && otherCardCount > 0;
  const minLinesInOneTier = otherCardCount > 1 ? 5 : 6;
  const minLines = hasTwoTiers ? 4 : minLinesInOneTier;
  const columnHeight = metricsHeight - COLUMN_CHROME_PX;
  const cardHeight = hasTwoTiers ? (columnHeight - TIER_GAP_PX) / 2 : columnHeight;
  return Math.max(minLines, Math.floor((cardHeight - CARD_CHROME_PX) / DEFAULT_LINE_HEIGHT_PX));
}

/** The one-line summary for a day without progress or open plans; null if there is something to report. */
export function resolveEmptyDailySummaryLine({
  hasMetrics,
  remainingCompanies,
  plannedCompanies,
  scheduleEnabled,
}: {
  hasMetrics: boolean;
  /** Those of today's plan that are still to be contacted; 0 once a customer has replied. */
  remainingCompanies: number;
  /** All of today's plan. */
  plannedCompanies: number;
  scheduleEnabled: boolean;
}): string | null {
  if (hasMetrics || remainingCompanies > 0) return null;
  if (!scheduleEnabled) return '小助手已暂停，恢复工作后开始规划今日计划';
  return plannedCompanies > 0
    ? '昨日无进展 · 今日计划已完成'
    : '昨日无进展 · 今日暂无计划，小助手正在匹配新潜客';
}
