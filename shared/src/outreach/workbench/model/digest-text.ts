import type { OutreachPlanSection } from '../../model/daily-digest';

/** What stands around the text in the column of plan cards, in pixels. */
const COLUMN_CHROME_PX = 54;
const TIER_GAP_PX = 6;
const CARD_CHROME_PX = 102;
const DEFAULT_LINE_HEIGHT_PX = 22;
const HANDOFF_TITLE_PREFIX = '收到回复！';

/** "3-7", of any text that begins with a date. */
export function formatWorkDate(value: string | null | undefined): string {
  const [, month, day] = /^\d{4}-(\d{2})-(\d{2})/.exec(value?.trim() ?? '') ?? [];
  return month && day ? `${Number(month)}-${Number(day)}` : '';
}
export const handoffTitle = (title: string): string =>
  title.startsWith(HANDOFF_TITLE_PREFIX) ? title : HANDOFF_TITLE_PREFIX + title;

interface SummarySegment {
  text: string;
  isStrong: boolean;
}
/** Cuts a text wherever one of the terms stands; where several begin, the first in the list counts. */
export function splitSummaryByTerms(text: string, terms: readonly string[]): SummarySegment[] {
  const wanted = terms.filter(Boolean);
  if (!text) return [];
  if (!wanted.length) return [{ text, isStrong: false }];
  const pattern = wanted.map((term) => term.replace(/[$()*+.?[\\\]^{|}]/g, String.raw`\$&`)).join('|');
  return text
    .split(new RegExp(`(${pattern})`))
    .filter(Boolean)
    .map((piece) => ({ text: piece, isStrong: wanted.includes(piece) }));
}
export const buildPlanSummarySegments = ({ summary, company_names }: OutreachPlanSection): SummarySegment[] =>
  splitSummaryByTerms(summary?.trim() ?? '', company_names ?? []);

/** How many lines of a summary stand before "展开全文", so that both columns are equally high. */
export function resolvePlanSummaryLines({
  compact,
  metricsHeight,
  hasFeatured,
  gridCount,
  lineHeight = DEFAULT_LINE_HEIGHT_PX,
}: {
  compact: boolean;
  metricsHeight: number;
  hasFeatured: boolean;
  gridCount: number;
  lineHeight?: number;
}): number {
  if (compact) return 4;
  const isStacked = hasFeatured && gridCount > 0;
  const least = isStacked ? 4 : gridCount <= 1 ? 6 : 5;
  if (!(metricsHeight > 0 && lineHeight > 0)) return least;
  const room = Math.max(0, metricsHeight - COLUMN_CHROME_PX);
  const tier = isStacked ? Math.max(0, (room - TIER_GAP_PX) / 2) : room;
  return Math.max(least, Math.floor(Math.max(0, tier - CARD_CHROME_PX) / lineHeight));
}

/** The whole summary in one line, when there is nothing to tell. */
export function resolveEmptyDailySummaryLine({
  hasMetrics,
  remaining,
  total,
  scheduleEnabled,
}: {
  hasMetrics: boolean;
  remaining: number;
  total: number;
  scheduleEnabled: boolean;
}): string | null {
  if (hasMetrics || remaining > 0) return null;
  if (!scheduleEnabled) return '小助手已暂停，恢复工作后开始规划今日计划';
  return total > 0 ? '昨日无进展 · 今日计划已完成' : '昨日无进展 · 今日暂无计划，小助手正在匹配新潜客';
}
