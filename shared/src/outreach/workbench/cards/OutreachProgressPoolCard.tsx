import { useState } from 'react';
import { resolvePausedLabel, resolvePlanUpdatedLabel } from '../model/clock';
import { footerActions } from './footer-actions';
import { openDetailOf, OutreachPoolCardChrome } from './OutreachPoolCardChrome';
import { OutreachPoolCardFooter } from './OutreachPoolCardFooter';
import { OutreachPoolPlanStepRows } from './OutreachPoolPlanStepRows';
import type { PoolCardProps } from './props';
import { sendCardNowButton, sendStepNowAction } from './send-now';
import { OutreachPoolPlanStepsToggle } from './OutreachPoolPlanStepsToggle';
import { StrategyNotes } from './StrategyNotes';
import { useVisibleSteps } from './use-visible-steps';

/** A company whose outreach is running, paused or completed. */
export function OutreachProgressPoolCard(props: PoolCardProps) {
  const { member, actions, busyKey } = props;
  const { plan, pool_status } = member;
  const [isExpanded, setExpanded] = useState(false);
  const isPaused = pool_status === 'paused';
  const time = plan?.updated_at || member.enrolled_at || plan?.created_at;
  const onOpen = openDetailOf(props);
  const steps = useVisibleSteps({
    allSteps: plan?.all_steps,
    defaultSteps: plan?.steps,
    expanded: isExpanded,
    timezone: plan?.timezone || undefined,
  });
  return (
    <OutreachPoolCardChrome
      card={props}
      timeLabel={isPaused ? resolvePausedLabel(time) : resolvePlanUpdatedLabel(time)}
      onOpen={onOpen}
      footer={
        <OutreachPoolCardFooter
          {...footerActions(props)}
          onOpenDetail={onOpen}
          sendNow={plan && sendCardNowButton(plan, props, isPaused)}
          disabled={busyKey !== ''}
        />
      }
    >
      <StrategyNotes plan={plan} />
      <OutreachPoolPlanStepsToggle
        steps={steps}
        expanded={isExpanded}
        onToggle={() => setExpanded(!isExpanded)}
      />
      {plan ? (
        <OutreachPoolPlanStepRows
          steps={steps.visibleSteps}
          timezone={plan.timezone}
          sendNowActionOf={(step) => sendStepNowAction(plan, step, props, isPaused)}
          onOpenEmailRecords={(recordId) => actions.onOpenEmailRecords(member, recordId)}
        />
      ) : null}
    </OutreachPoolCardChrome>
  );
}
