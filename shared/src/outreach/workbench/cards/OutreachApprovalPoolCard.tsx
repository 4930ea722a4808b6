import { Send, Trash2 } from 'lucide-react';
import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { showGlobalToast, useToast } from '@/design/theme';
import { awaitingApprovalSteps, isAwaitingApproval, isEmailStep } from '../../approval/plan-steps';
import type { OutreachPlanCard, OutreachPlanStep } from '../../model/plan';
import { AiGlowButton } from '../../parts/AiGlowButton';
import { busyKey as keys } from '../board/busy-key';
import { dirtyStepEdits, findEmptiedStep, isRewritten, shownText } from '../drafts/edits';
import { usePlanDrafts } from '../drafts/use-plan-drafts';
import { isPlanApprovalCardPaused } from '../model/pool-status';
import { resolveStepRevisePreset } from '../model/step-facts';
import { isStepScheduledInFuture } from '../model/step-labels';
import { OutreachEmailApprovalBody } from './OutreachEmailApprovalBody';
import { footerActions } from './footer-actions';
import { openDetailOf, OutreachPoolCardChrome } from './OutreachPoolCardChrome';
import { OutreachPoolCardFooter } from './OutreachPoolCardFooter';
import type { PoolCardProps } from './props';
import { sendCardNowButton, sendStepNowAction } from './send-now';
import { StepRow } from './StepRow';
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
  const { member, act, readOnly = false, busyKey = '' } = props;
  const [isWhole, setWhole] = useState(false);
  /** Decided here: they stay in view. */
  const [acted, setActed] = useState<readonly string[]>([]);
  const rows = useOpenRows();
  const toast = useToast();
  const { drafts, change, write, rewrite, giveUp, awaitingPicture, notePicture } = usePlanDrafts(plan);

  const isBusy = busyKey !== '';
  const isPaused = isPlanApprovalCardPaused(plan);
  const awaiting = awaitingApprovalSteps(plan);
  const sendNow = sendCardNowButton(plan, props, isPaused);
  const onOpen = openDetailOf(props);
  const { onApproveAll, onApproveStep, onCancelStep, onAdjustPlan, onOpenEmailRecords } = act;
  const steps = useCardSteps({
    allSteps: plan.all_steps,
    defaultSteps: plan.steps,
    expanded: isWhole,
    actedStepKeys: acted,
    timezone: plan.timezone || undefined,
  });
  const takeRewritten = (key: string) => {
    const undo = giveUp(key);
    showGlobalToast('已换成小助手改写的邮件', 'success', undefined, { label: '撤销', onPress: undo });
  };
  const keepInView = (key: string) => setActed((now) => (now.includes(key) ? now : [...now, key]));
  const { cancelStep, cancelDialog } = useCancelStep((key) => {
    keepInView(key);
    onCancelStep?.(plan, key);
  });

  /**
   * A mail without its text would go out with the old one: the user is shown where it is missing. One whose picture is still
   * being uploaded would go out without it.
   */
  const hasAllTexts = (decided: readonly OutreachPlanStep[]) => {
    if (decided.some(({ step_key = '' }) => awaitingPicture.includes(step_key))) {
      toast.warning('邮件图片上传中，请稍候再批准');
      return false;
    }
    const emptied = findEmptiedStep(decided, drafts);
    if (emptied?.step_key) rows.show(emptied.step_key);
    if (emptied) toast.warning('邮件主题或正文是空的，请填写后再批准');
    return !emptied;
  };
  const approve = onApproveAll &&
    !readOnly &&
    awaiting.length > 0 && {
      label: busyKey === keys.approveCard(plan) ? '批准中...' : isPaused ? '恢复并批准' : '全部批准',
      onPress: () => {
        // A plan or an end is confirmed as a whole: no mail goes out with that.
        if (!['plan', 'exit'].includes(plan.kind ?? '') && !hasAllTexts(awaiting)) return;
        const immediate = awaiting.flatMap(({ step_key = '' }) =>
          drafts[step_key]?.isImmediate ? [step_key] : [],
        );
        onApproveAll(plan, dirtyStepEdits(drafts), immediate);
      },
    };

  const rowOf = (step: OutreachPlanStep, place: number) => {
    const rowKey = rowKeyOf(step, place);
    const { step_key: key = '' } = step;
    const text = shownText(step, drafts[key]);
    const canDecide = isAwaitingApproval(step) && !readOnly && key !== '';
    const isImmediate = drafts[key]?.isImmediate ?? false;
    const isApproving = canDecide && busyKey === keys.approveStep(plan, key);
    const isCancelling = canDecide && busyKey === keys.cancelStep(plan, key);
    return (
      <StepRow
        key={rowKey}
        step={step}
        timezone={plan.timezone}
        body={text.body}
        quotesText
        expanded={rows.isOpen(rowKey)}
        onToggleExpand={() => rows.toggle(rowKey)}
        holdsContent={awaitingPicture.includes(key)}
        expandedContent={
          <OutreachEmailApprovalBody
            {...text}
            editable={canDecide}
            isLocked={isApproving || (canDecide && busyKey === keys.approveCard(plan))}
            onChange={(body, changed) => (changed ? rewrite(key, changed) : write(key, { body }))}
            onUploading={(isUploading) => notePicture(key, isUploading)}
            onChangeSubject={isEmailStep(step) ? (subject) => write(key, { subject }) : undefined}
            actions={
              <>
                {canDecide && isRewritten(step, drafts[key]) ? (
                  <Button
                    size="small"
                    title="小助手改写了这封邮件，这里还是你修改过的内容"
                    onClick={() => takeRewritten(key)}
                  >
                    换成改写后的
                  </Button>
                ) : null}
                {onAdjustPlan && !readOnly ? (
                  <AiGlowButton
                    label="AI修改"
                    variant="plain"
                    onPress={() => onAdjustPlan(member, resolveStepRevisePreset(step))}
                  />
                ) : null}
              </>
            }
          />
        }
        onOpenRecords={onOpenEmailRecords && ((recordId) => onOpenEmailRecords(member, recordId))}
        immediateSendOption={
          canDecide && isEmailStep(step) && isStepScheduledInFuture(step)
            ? {
                checked: isImmediate,
                disabled: isBusy,
                onToggle: () => change(key, { isImmediate: !isImmediate }),
              }
            : null
        }
        secondaryAction={
          canDecide && onCancelStep
            ? {
                label: isCancelling ? '取消中...' : '取消',
                Icon: Trash2,
                busy: isCancelling,
                disabled: isBusy,
                onPress: () => cancelStep(key, key in dirtyStepEdits(drafts)),
              }
            : null
        }
        primaryAction={
          canDecide && onApproveStep
            ? {
                label: isApproving ? '批准中...' : isImmediate ? '批准并立即发' : '批准',
                ...(isImmediate ? { Icon: Send } : {}),
                busy: isApproving,
                disabled: isBusy,
                onPress: () => {
                  if (!hasAllTexts([step])) return;
                  keepInView(key);
                  onApproveStep(plan, key, dirtyStepEdits(drafts), isImmediate);
                },
              }
            : sendStepNowAction(plan, step, props, isPaused)
        }
      />
    );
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
      {steps.visibleSteps.length ? <div className={styles.rows}>{steps.visibleSteps.map(rowOf)}</div> : null}
      {cancelDialog}
    </OutreachPoolCardChrome>
  );
}
