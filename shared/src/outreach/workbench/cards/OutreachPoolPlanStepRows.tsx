import { stepDraftText } from '../../approval/plan-steps';
import type { OutreachPlanStep } from '../../model/plan';
import { OutreachEmailApprovalBody } from './OutreachEmailApprovalBody';
import type { TaskRowAction } from './OutreachPoolTaskRow';
import { StepRow } from './StepRow';
import styles from './steps.module.css';
import { rowKeyOf, useExpandedRows } from './use-expanded-rows';

interface OutreachPoolPlanStepRowsProps {
  steps: readonly OutreachPlanStep[];
  timezone: string | null | undefined;
  /** The "send now" button of a step; null if it has none. */
  sendNowActionOf: (step: OutreachPlanStep) => TaskRowAction | null;
  onOpenEmailRecords: (recordId: number | null) => void;
}

/**
 * The steps of a plan that is running, paused or completed. Their mails are read-only; `ApprovalStepRow` shows steps
 * that await approval.
 */
export function OutreachPoolPlanStepRows(props: OutreachPoolPlanStepRowsProps) {
  const { steps, timezone, sendNowActionOf, onOpenEmailRecords } = props;
  const rows = useExpandedRows();
  if (!steps.length) return null;
  return (
    <div className={styles.rows}>
      {steps.map((step, index) => {
        const key = rowKeyOf(step, index);
        return (
          <StepRow
            key={key}
            step={step}
            timezone={timezone}
            expanded={rows.isExpanded(key)}
            onToggleExpand={() => rows.toggle(key)}
            expandedContent={
              <OutreachEmailApprovalBody subject={step.subject ?? ''} body={stepDraftText(step)} />
            }
            onOpenRecords={onOpenEmailRecords}
            primaryAction={sendNowActionOf(step)}
          />
        );
      })}
    </div>
  );
}
