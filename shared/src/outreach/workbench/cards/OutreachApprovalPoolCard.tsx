import { Send } from 'lucide-react';
import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { useToast } from '@/design/theme';
import { awaitingApprovalSteps, recipientOf } from '../../approval/plan-steps';
import type { OutreachPlanCard, OutreachPlanStep } from '../../model/plan';
import { busyKey as keys } from '../board/busy-key';
import { dirtyStepEdits, findEmptiedStep, findReaddressedStep } from '../drafts/edits';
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
import { useCancelStep } from './use-cancel-step';
import { useCardSteps } from './use-card-steps';
import { rowKeyOf, useOpenRows } from './use-open-rows';

/** A company whose plan waits for the user: mails are read, changed and let go. */
export const OutreachApprovalPoolCard = (props: PoolCardProps) =>
  props.member.plan ? <ApprovalCard {...props} plan={props.member.plan} /> : null;

function ApprovalCard({ plan, ...props }: PoolCardProps & { plan: OutreachPlanCard }) {
  const { act, readOnly = false, busyKey = '' } = props;
  const [isWhole, setWhole] = useState(false);
  /** Decided here: they stay in view. */
  const [acted, setActed] = useState<readonly string[]>([]);
  const rows = useOpenRows();
  const toast = useToast();
  const begun = usePlanDrafts(plan);
  const { drafts, awaitingPicture } = begun;

  const isBusy = busyKey !== '';
  const isPaused = isPlanApprovalCardPaused(plan);
  const awaiting = awaitingApprovalSteps(plan);
  const sendNow = sendCardNowButton(plan, props, isPaused);
  const onOpen = openDetailOf(props);
  const { onApproveAll } = act;
  const steps = useCardSteps({
    allSteps: plan.all_steps,
    defaultSteps: plan.steps,
    expanded: isWhole,
    actedStepKeys: acted,
    timezone: plan.timezone || undefined,
  });
  const keepInView = (key: string) => setActed((now) => (now.includes(key) ? now : [...now, key]));
  const { cancelStep, cancelDialog } = useCancelStep((key) => {
    keepInView(key);
    act.onCancelStep?.(plan, key);
  });

  /**
   * A mail without its text would go out with the old one: the user is shown where it is missing. One whose picture is still
   * being uploaded would go out without it, and one that goes to somebody else by now would greet the former person.
   */
  const mayGo = (decided: readonly OutreachPlanStep[]) => {
    if (decided.some(({ step_key = '' }) => awaitingPicture.includes(step_key))) {
      toast.warning('邮件图片上传中，请稍候再批准');
      return false;
    }
    const emptied = findEmptiedStep(decided, drafts);
    const readdressed = findReaddressedStep(decided, drafts);
    const { step_key: key } = emptied ?? readdressed ?? {};
    if (key) rows.show(key);
    if (emptied) toast.warning('邮件主题或正文是空的，请填写后再批准');
    else if (readdressed && key) {
      // Whoever approves it once more means it.
      begun.change(key, { to: recipientOf(readdressed) });
      toast.warning('收件人已更换，请看过你修改的邮件后再批准');
    }
    return !emptied && !readdressed;
  };
  const approve = onApproveAll &&
    !readOnly &&
    awaiting.length > 0 && {
      label: busyKey === keys.approveCard(plan) ? '批准中...' : isPaused ? '恢复并批准' : '全部批准',
      onPress: () => {
        // A plan or an end is confirmed as a whole: no mail goes out with that.
        if (!['plan', 'exit'].includes(plan.kind ?? '') && !mayGo(awaiting)) return;
        const immediate = awaiting.flatMap(({ step_key = '' }) =>
          drafts[step_key]?.isImmediate ? [step_key] : [],
        );
        onApproveAll(plan, dirtyStepEdits(drafts), immediate);
      },
    };

  const approveStep = (step: OutreachPlanStep, isImmediate: boolean) => {
    const { step_key: key = '' } = step;
    if (!mayGo([step])) return;
    keepInView(key);
    act.onApproveStep?.(plan, key, dirtyStepEdits(drafts), isImmediate);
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
          approve={approve || null}
          disabled={isBusy}
        />
      }
    >
      <StrategyNotes plan={plan} />
      <OutreachPoolPlanStepsToggle
        steps={steps}
        expanded={isWhole}
        awaitingCount={awaiting.length}
        onToggle={() => setWhole(!isWhole)}
      />
      {awaiting.length && sendNow ? (
        <div className={styles.approved} data-keeps-press>
          <span>
            已审批 · 等待执行邮件（{sendNow.sendableCount} 封，{sendNow.count} 位联系人首封可立即发）
          </span>
          <Button size="small" Icon={Send} disabled={sendNow.disabled} onClick={sendNow.onPress}>
            {sendNow.label}
          </Button>
        </div>
      ) : null}
      {steps.visibleSteps.length ? (
        <div className={styles.rows}>
          {steps.visibleSteps.map((step, place) => {
            const key = rowKeyOf(step, place);
            return (
              <ApprovalStepRow
                key={key}
                {...{ step, plan, isPaused, begun }}
                card={props}
                isOpen={rows.isOpen(key)}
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
