import { ChevronDown, ChevronUp } from 'lucide-react';
import { Button } from '@/design/controls/button';
import type { PoolCardSteps } from '../model/card-steps';
import { usePoolCompact } from './compact';
import styles from './steps.module.css';

interface StepsToggleProps {
  steps: PoolCardSteps;
  expanded: boolean;
  awaitingCount?: number;
  onToggle: () => void;
}

/** Shows how many steps of the plan are visible, and a button to show all. */
export function OutreachPoolPlanStepsToggle({
  steps,
  expanded,
  awaitingCount = 0,
  onToggle,
}: StepsToggleProps) {
  const isCompact = usePoolCompact();
  const { totalCount, hasHiddenSteps, showingFallbackNearest, visibleSteps } = steps;
  if (totalCount <= 0) return null;
  const hint = showingFallbackNearest
    ? `今日暂无任务，已展示最近 ${visibleSteps.length} 项`
    : '默认展示今日与最近';
  return (
    <div className={styles.bar} data-compact={isCompact || undefined} data-no-card-click>
      <p>
        <b>
          触达任务（共 {totalCount} 项{awaitingCount > 0 ? ` · 含 ${awaitingCount} 项待审批` : ''}）
        </b>
        <span> · {expanded ? '按计划时间排序' : hint}</span>
      </p>
      {expanded || hasHiddenSteps ? (
        <Button
          tone="quiet"
          size="small"
          data-flush-right={!isCompact || undefined}
          Icon={expanded ? ChevronUp : ChevronDown}
          aria-expanded={expanded}
          onClick={onToggle}
        >
          {expanded ? '收起，仅看今日与最近' : `展开全部 ${totalCount} 个任务项`}
        </Button>
      ) : null}
    </div>
  );
}
