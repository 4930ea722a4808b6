import { useState } from 'react';
import { resolvePausedLabel, resolvePlanUpdatedLabel } from '../model/clock';
import { stepDraftText } from '../../approval/plan-steps';
import { OutreachEmailApprovalBody } from './EmailApprovalBody';
import { footerActions } from './footer-actions';
import { openDetailOf, PoolCardFrame } from './PoolCardFrame';
import { PoolCardFooter } from './PoolCardFooter';
import type { PoolCardProps } from './props';
import { sendCardNowButton, sendStepNowAction } from './send-now';
import { StepRow } from './StepRow';
import styles from './steps.module.css';
import { OutreachPoolPlanStepsToggle } from './StepsToggle';
import { StrategyNotes } from './StrategyNotes';
import { useCardSteps } from './use-card-steps';
import { rowKeyOf, useOpenRows } from './use-open-rows';

/** A company whose outreach runs, rests or is over. */
export function OutreachProgressPoolCard(props: PoolCardProps) {
  const { member, act, readOnly, busyKey = '' } = props;
  const { plan, pool_status } = member;
  const [isWhole, setWhole] = useState(false);
  const rows = useOpenRows();
  const isPaused = pool_status === 'paused';
  const time = plan?.updated_at || member.enrolled_at || plan?.created_at;
  const onOpen = openDetailOf(props);
  const { openEmailRecords } = act;
  const steps = useCardSteps({
    allSteps: plan?.all_steps,
    defaultSteps: plan?.steps,
    expanded: isWhole,
    timezone: plan?.timezone || undefined,
  });
  return (
    <PoolCardFrame
      card={props}
      timeLabel={isPaused ? resolvePausedLabel(time) : resolvePlanUpdatedLabel(time)}
      onOpen={onOpen}
      footer={
        readOnly ? null : (
          <PoolCardFooter
            {...footerActions(props)}
            onOpenDetail={onOpen}
            sendNow={plan && sendCardNowButton(plan, props, isPaused)}
            disabled={busyKey !== ''}
          />
        )
      }
    >
      <StrategyNotes plan={plan} />
      <OutreachPoolPlanStepsToggle steps={steps} expanded={isWhole} onToggle={() => setWhole(!isWhole)} />
      {plan && steps.visibleSteps.length ? (
        <div className={styles.rows}>
          {steps.visibleSteps.map((step, place) => {
            const key = rowKeyOf(step, place);
            return (
              <StepRow
                key={key}
                step={step}
                timezone={plan.timezone}
                expanded={rows.isOpen(key)}
                onToggleExpand={() => rows.toggle(key)}
                expandedContent={
                  <OutreachEmailApprovalBody subject={step.subject ?? ''} body={stepDraftText(step)} />
                }
                onOpenRecords={openEmailRecords && ((recordId) => openEmailRecords(member, recordId))}
                primary={sendStepNowAction(plan, step, props, isPaused)}
              />
            );
          })}
        </div>
      ) : null}
    </PoolCardFrame>
  );
}
