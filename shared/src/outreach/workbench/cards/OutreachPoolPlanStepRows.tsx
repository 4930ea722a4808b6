import { stepDraftText } from '../../approval/plan-steps';
import type { OutreachPlanStep } from '../../model/plan';
import { OutreachEmailApprovalBody } from './OutreachEmailApprovalBody';
import type { TaskRowAction } from './OutreachPoolTaskRow';
import { StepRow } from './StepRow';
import styles from './steps.module.css';
import { rowKeyOf, useOpenRows } from './use-open-rows';

interface OutreachPoolPlanStepRowsProps {
  steps: readonly OutreachPlanStep[];
  timezone: string | null | undefined;
  /** What can be done with a step now. */
  actionOf: (step: OutreachPlanStep) => TaskRowAction | null;
  onOpenEmailRecords?: ((recordId: number | null) => void) | undefined;
}

/** Steps about which there is nothing to decide; their mails can be read. */
export function OutreachPoolPlanStepRows(props: OutreachPoolPlanStepRowsProps) {
  const { steps, timezone, actionOf, onOpenEmailRecords } = props;
  const rows = useOpenRows();
  if (!steps.length) return null;
  return (
    <div className={styles.rows}>
      {steps.map((step, place) => {
        const key = rowKeyOf(step, place);
        return (
          <StepRow
            key={key}
            step={step}
            timezone={timezone}
            expanded={rows.isOpen(key)}
            onToggleExpand={() => rows.toggle(key)}
            expandedContent={
              <OutreachEmailApprovalBody subject={step.subject ?? ''} body={stepDraftText(step)} />
            }
            onOpenRecords={onOpenEmailRecords}
            primaryAction={actionOf(step)}
          />
        );
      })}
    </div>
  );
}
