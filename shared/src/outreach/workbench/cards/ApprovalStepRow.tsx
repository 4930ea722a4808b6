import { Send, Trash2 } from 'lucide-react';
import { Button } from '@/design/controls/button';
import { showGlobalToast } from '@/design/theme';
import { isAwaitingApproval, isEmailStep } from '../../approval/plan-steps';
import type { OutreachPlanCard, OutreachPlanStep } from '../../model/plan';
import { isDoneStepStatus } from '../../model/step-status';
import { AiGlowButton } from '../../parts/AiGlowButton';
import { busyKeys } from '../board/busy-key';
import { dirtyStepEdits, isRewritten, displayedText } from '../drafts/edits';
import type { StepDraft } from '../drafts/step-drafts';
import type { usePlanDrafts } from '../drafts/use-plan-drafts';
import { resolveStepRevisePreset } from '../model/step-facts';
import { isStepScheduledInFuture } from '../model/step-labels';
import { OutreachEmailApprovalBody } from './OutreachEmailApprovalBody';
import type { PoolCardProps } from './props';
import { sendStepNowAction } from './send-now';
import { StepRow } from './StepRow';

interface ApprovalStepRowProps {
  step: OutreachPlanStep;
  plan: OutreachPlanCard;
  card: PoolCardProps;
  isPaused: boolean;
  /** The user's edits to this plan. */
  planDrafts: ReturnType<typeof usePlanDrafts>;
  isExpanded: boolean;
  onToggle: () => void;
  onApprove: (step: OutreachPlanStep, isImmediate: boolean) => void;
  onCancel: (stepKey: string, isChanged: boolean) => void;
}

/** A plan step that the user can read, edit, approve or cancel while it awaits approval. */
export function ApprovalStepRow({
  step,
  plan,
  card,
  isPaused,
  planDrafts,
  isExpanded,
  onToggle,
  onApprove,
  onCancel,
}: ApprovalStepRowProps) {
  const { member, actions, readOnly, busyKey } = card;
  const { onAdjustPlan, onOpenEmailRecords } = actions;
  const { drafts, pictureUploads, change, editText, transformBody, replaceDraft, setPictureUploading } =
    planDrafts;
  const { step_key: key = '' } = step;
  const text = displayedText(step, drafts[key]);
  const canDecide = isAwaitingApproval(step) && !readOnly && key !== '';
  const isBusy = busyKey !== '';
  const isImmediate = drafts[key]?.isImmediate ?? false;
  const isApproving = canDecide && busyKey === busyKeys.approveStep(plan, key);
  const isCancelling = canDecide && busyKey === busyKeys.cancelStep(plan, key);
  /** Undoing replaces what was typed since, so it can be undone too. */
  const replaceWithUndo = (notice: string, draft?: StepDraft) => {
    const former = replaceDraft(key, draft);
    showGlobalToast(notice, 'success', undefined, {
      label: '撤销',
      onPress: () => replaceWithUndo('已撤销', former),
    });
  };
  return (
    <StepRow
      step={step}
      timezone={plan.timezone}
      body={text.body}
      quotesText
      expanded={isExpanded}
      onToggleExpand={onToggle}
      keepsContentMounted={pictureUploads.includes(key)}
      expandedContent={
        <OutreachEmailApprovalBody
          {...text}
          editable={canDecide}
          isLocked={isApproving || isCancelling || (canDecide && busyKey === busyKeys.approveCard(plan))}
          onChange={(body, insertPicture) =>
            insertPicture ? transformBody(key, insertPicture) : editText(key, { body })
          }
          onUploading={(isUploading) => setPictureUploading(key, isUploading)}
          onChangeSubject={isEmailStep(step) ? (subject) => editText(key, { subject }) : undefined}
          actions={
            <>
              {canDecide && isRewritten(step, drafts[key]) ? (
                <Button
                  size="small"
                  title="小助手改写了这封邮件，这里还是你修改过的内容"
                  onClick={() => replaceWithUndo('已换成小助手改写的邮件')}
                >
                  换成改写后的
                </Button>
              ) : null}
              {onAdjustPlan && !readOnly && !isDoneStepStatus(step.status) ? (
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
      onOpenRecords={(recordId) => onOpenEmailRecords(member, recordId)}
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
        canDecide
          ? {
              label: isCancelling ? '取消中...' : '取消',
              Icon: Trash2,
              busy: isCancelling,
              disabled: isBusy,
              onPress: () => onCancel(key, key in dirtyStepEdits(drafts)),
            }
          : null
      }
      primaryAction={
        canDecide
          ? {
              label: isApproving ? '批准中...' : isImmediate ? '批准并立即发' : '批准',
              Icon: isImmediate ? Send : undefined,
              busy: isApproving,
              disabled: isBusy,
              onPress: () => onApprove(step, isImmediate),
            }
          : sendStepNowAction(plan, step, card, isPaused)
      }
    />
  );
}
