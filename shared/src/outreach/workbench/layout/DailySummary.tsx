/*
 * Shows the daily digest above the board. The plan from the board state is condensed into one
 * summary, which goes to the card along with handlers that lead to the list, the email records or
 * the schedule. For all assistants the period of the figures is merged from the separate digests.
 * Without a summary there is either an error with a retry or nothing, and an idle day on a narrow
 * board shrinks to one line.
 */
import { useMemo, useState } from 'react';
import { LoadFailure } from '@/design/controls/loading';
import { useScreenFlag } from '@/design/theme';
import { useBoard, useBoardState } from '../board/board-context';
import type { OutreachAssistant } from '../../model/assistant';
import type { OutreachDailyDigest, OutreachTodayPlanData } from '../../model/daily-digest';
import { mergeDailySummaryMetricsWindows } from '../model/digest-window';
import { buildWorkbenchTodayPlanSummary } from '../model/today-plan';
import {
  hasStoredWorkbenchTodayPlanCollapsed,
  readWorkbenchTodayPlanCollapsed,
  writeWorkbenchTodayPlanCollapsed,
} from '../model/today-plan-collapsed';
import { OutreachDailySummaryCard } from '../summary/OutreachDailySummaryCard';
import { useSharedBoardProps } from './shared-props';
import styles from './board.module.css';
import { isShortWindow } from './use-layout-size';

/**
 * Walks nested objects and arrays down to their plain values. {a: 0, b: {c: null}} counts as zero,
 * {a: 0, b: {c: 2}} doesn't. Empty objects, missing values and text that isn't a number count as
 * zero too.
 */
const isAllZero = (value: unknown): boolean =>
  typeof value === 'object' && value ? Object.values(value).every(isAllZero) : !Number(value);
/** No progress yesterday and no plans for today. */
function isIdle({ yesterday_metrics: yesterday, today_plan: today }: OutreachDailyDigest): boolean {
  // The date is no figure and is taken out before the check. Missing metrics leave an empty
  // object, which counts as no progress.
  const { work_date: _, ...counts } = yesterday ?? {};
  return isAllZero(counts) && !today?.sections?.length;
}

/** The days that the figures of all assistants cover. It depends on their workdays. */
function metricsWindowOf(plan: OutreachTodayPlanData, agents: readonly OutreachAssistant[]) {
  // An assistant without a latest digest adds no entry, so it can't influence the merged period.
  const digests = (plan.agents ?? []).flatMap(({ agent_id, latest }) => {
    if (!latest) return [];
    // The schedule comes from the assistant list, not from the digest. An unknown assistant or a
    // value that isn't an array is passed on as null workdays.
    const workdays = agents.find(({ id }) => id === agent_id)?.prompt_slots?.schedule?.workdays;
    return {
      digestDate: latest.work_date,
      workdays: Array.isArray(workdays) ? workdays : null,
      metricsDate: latest.yesterday_metrics?.work_date ?? latest.work_date,
    };
  });
  return mergeDailySummaryMetricsWindows(digests);
}

interface DailySummaryProps {
  /** The list below shows companies of an assistant with pending approvals. */
  hasVisiblePending: boolean;
  /** Scrolls the companies into view after a filter was chosen. */
  onShowCompanies: () => void;
}

/** Yesterday's progress and today's plans of the assistants on the board. */
export function DailySummary({ hasVisiblePending, onShowCompanies }: DailySummaryProps) {
  const board = useBoard();
  const { agents, isNarrow, isReadOnly, isOwn, onToggleAgent, onOpenConfig, onOpenEmailSummaryRecords } =
    useSharedBoardProps();
  const plan = useBoardState((state) => state.todayPlan);
  const agentId = useBoardState((state) => state.query.agentId);
  const isShort = useScreenFlag(isShortWindow);
  // The stored choice wins over the window height, even if it says expanded. The initializer runs
  // once, so resizing the window later doesn't fold or unfold the card.
  const [isCollapsed, setCollapsed] = useState(() =>
    hasStoredWorkbenchTodayPlanCollapsed() ? readWorkbenchTodayPlanCollapsed() : isShort,
  );
  const summary = useMemo(() => buildWorkbenchTodayPlanSummary(plan), [plan]);
  const metricsWindow = useMemo(
    () => (agentId === null && plan ? metricsWindowOf(plan, agents) : null),
    [agentId, plan, agents],
  );
  const hasFailed = useBoardState((state) => state.hasPlanFailed);
  // The error appears only if there is no summary to show. A failed read with a summary still in
  // the state leaves the card in place.
  if (!summary)
    return hasFailed ? <LoadFailure text="昨日进展和今日计划加载失败" onRetry={board.refresh} /> : null;
  if (isNarrow && isIdle(summary)) return <p className={styles.idle}>昨日无进展 · 今日暂无计划</p>;
  return (
    <OutreachDailySummaryCard
      summary={summary}
      agent={agents.find(({ id }) => id === agentId) ?? null}
      onToggleAgent={onToggleAgent}
      onEditSchedule={agentId !== null && isOwn(agentId) ? () => onOpenConfig(agentId) : undefined}
      canEditAgent={agentId === null || !isReadOnly(agentId)}
      onFilterByAdvice={(advice) => {
        // The scroll is requested before the filter changes, and the reload isn't awaited.
        onShowCompanies();
        void board.showAdvice(advice);
      }}
      onOpenEmailRecords={(range) => onOpenEmailSummaryRecords(range, agentId)}
      metricsWindow={metricsWindow}
      compactEmptySummary={agentId === null && !hasVisiblePending}
      collapsible
      collapsed={isCollapsed}
      onToggleCollapsed={() => {
        // Both calls negate the same rendered value, so the stored choice and the displayed state
        // agree.
        writeWorkbenchTodayPlanCollapsed(!isCollapsed);
        setCollapsed(!isCollapsed);
      }}
    />
  );
}
