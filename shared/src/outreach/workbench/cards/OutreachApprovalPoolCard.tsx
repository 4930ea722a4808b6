import { Send } from 'lucide-react';
import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { awaitingApprovalSteps, isConfirmedAsWhole } from '../../approval/plan-steps';
import type { OutreachPlanCard, OutreachPlanStep } from '../../model/plan';
import { busyKeys } from '../board/busy-key';
import { approvalOf, dirtyStepEdits } from '../drafts/edits';
import { usePlanDrafts } from '../drafts/use-plan-drafts';
import { isPlanApprovalCardPaused } from '../model/pool-status';
import { ApprovalStepRow } from './ApprovalStepRow';
import { footerActions } from './footer-actions';
import { openDetailOf, OutreachPoolCardChrome } from './OutreachPoolCardChrome';
import { OutreachPoolCardFooter } from './OutreachPoolCardFooter';
import type { PoolCardProps } from './props';
import { sendCardNowButton } from './send-now';
import styles from './steps.module.css';
import { OutreachPoolPlanStepsToggle } from './OutreachPoolPlanStepsToggle';
import { StrategyNotes } from './StrategyNotes';
import { useApprovalCheck } from './use-approval-check';
import { useCancelStep } from './use-cancel-step';
import { useVisibleSteps } from './use-visible-steps';
import { rowKeyOf, useExpandedRows } from './use-expanded-rows';

/** A company whose plan awaits approval. The user reads, edits and approves its mails here. */
export const OutreachApprovalPoolCard = (props: PoolCardProps) =>
  props.member.plan ? <ApprovalCard {...props} plan={props.member.plan} /> : null;

function ApprovalCard({ plan, ...props }: PoolCardProps & { plan: OutreachPlanCard }) {
  const { actions, readOnly, busyKey } = props;
  const [showsAllSteps, setShowsAllSteps] = useState(false);
  /** Steps decided here. They stay visible. */
  const [acted, setActed] = useState<readonly string[]>([]);
  const rows = useExpandedRows();
  const planDrafts = usePlanDrafts(plan);
  const { drafts } = planDrafts;
  const checkApproval = useApprovalCheck(planDrafts, rows);

  const isBusy = busyKey !== '';
  const isPaused = isPlanApprovalCardPaused(plan);
  const awaiting = awaitingApprovalSteps(plan);
  const sendNow = sendCardNowButton(plan, props, isPaused);
  const onOpen = openDetailOf(props);
  const steps = useVisibleSteps({
    allSteps: plan.all_steps,
    defaultSteps: plan.steps,
    expanded: showsAllSteps,
    actedStepKeys: acted,
    timezone: plan.timezone || undefined,
  });
  const markActed = (key: string) =>
    setActed((current) => (current.includes(key) ? current : [...current, key]));
  const { cancelStep, cancelDialog } = useCancelStep((key) => {
    markActed(key);
    actions.onCancelStep(plan, key);
  });

  const approveAll = () => {
    const sendsMails = !isConfirmedAsWhole(plan);
    if (sendsMails && !checkApproval(awaiting)) return;
    const { edits, immediateStepKeys } = approvalOf(plan, drafts);
    actions.onApproveAll(plan, edits, immediateStepKeys);
  };
  const approveAllText =
    busyKey === busyKeys.approveCard(plan) ? '批准中...' : isPaused ? '恢复并批准' : '全部批准';

  const approveStep = (step: OutreachPlanStep, isImmediate: boolean) => {
    const { step_key: key = '' } = step;
    if (!checkApproval([step])) return;
    markActed(key);
    actions.onApproveStep(plan, key, dirtyStepEdits(drafts), isImmediate);
  };

  return (
    <OutreachPoolCardChrome
      card={props}
      onOpen={onOpen}
      footer={
        <OutreachPoolCardFooter
          {...footerActions(props)}
          onOpenDetail={onOpen}
          sendNow={awaiting.length ? null : sendNow}
          approve={readOnly || !awaiting.length ? null : { label: approveAllText, onPress: approveAll }}
          disabled={isBusy}
        />
      }
    >
      <StrategyNotes plan={plan} />
      <OutreachPoolPlanStepsToggle
        steps={steps}
        expanded={showsAllSteps}
        awaitingCount={awaiting.length}
        onToggle={() => setShowsAllSteps(!showsAllSteps)}
      />
      {awaiting.length && sendNow ? (
        <div className={styles.approved} data-no-card-click>
          <span>
            已审批 · 等待执行邮件（{sendNow.mailCount} 封，{sendNow.contactCount} 位联系人首封可立即发）
          </span>
          <Button size="small" Icon={Send} disabled={sendNow.disabled} onClick={sendNow.onPress}>
            {sendNow.label}
          </Button>
        </div>
      ) : null}
      {steps.visibleSteps.length ? (
        <div className={styles.rows}>
          {steps.visibleSteps.map((step, index) => {
            const key = rowKeyOf(step, index);
            return (
              <ApprovalStepRow
                key={key}
                step={step}
                plan={plan}
                card={props}
                isPaused={isPaused}
                planDrafts={planDrafts}
                isExpanded={rows.isExpanded(key)}
                onToggle={() => rows.toggle(key)}
                onApprove={approveStep}
                onCancel={cancelStep}
              />
            );
          })}
        </div>
      ) : null}
      {cancelDialog}
    </OutreachPoolCardChrome>
  );
}
