/*
 * Asks for confirmation before a whole plan or a single step is approved. The dialog object in the
 * board's store holds all choices, including the send-now tick, so this component has no state of
 * its own. stepKey separates the two cases: with it one step is approved, without it the card.
 * Either path closes the dialog first and leaves the work to memberActions.
 */
import { useBoard } from '../board/board-context';
import { isConfirmedAsWhole } from '../../approval/plan-steps';
import type { ApproveDialog as Dialog } from '../board/approval-start';
import { OutreachApproveAllConfirmModal } from '../dialogs/OutreachApproveAllConfirmModal';
import { useDialog } from './use-dialog';

const RESUME_TIP = '只想逐条确认？点「恢复后逐条」会先恢复触达，再回到卡片逐条批准。';
const STEP_TIP = '关闭后可回到卡片，逐行点「批准」继续；未批步骤仍保持待审批。';

/** Confirms the approval of a plan, or of a step of a paused company. */
export function ApproveDialog({ dialog }: { dialog: Dialog }) {
  const board = useBoard();
  const { store, memberActions } = board;
  const { isBusy, close, cancel } = useDialog();
  const { card, copy, edits, immediateStepKeys, sendImmediately, resume, stepKey } = dialog;
  // A plan confirmed as a whole offers no send-now option and reports no ticked steps. A single
  // step never counts as whole, even on such a card.
  const isWhole = isConfirmedAsWhole(card) && !stepKey;
  const isEnd = isWhole && card.kind === 'exit';
  const approveLabel = resume ? '恢复并批准' : '全部批准';
  // Only the approval of a paused company's card offers to resume without approving; for a single
  // step the second button is labelled as a cancel.
  const resumesFirst = resume && !stepKey;
  const confirm = () => {
    // Checked here as well as passed to the modal, so a late press cannot start a second approval.
    if (isBusy) return;
    close();
    // Only the edit of this step is handed over; edits to other steps stay out of the approval.
    if (stepKey)
      void memberActions.approveStep(card, stepKey, {
        edit: edits[stepKey],
        resume,
        sendImmediately,
      });
    else void memberActions.approveCard(card, { edits, resume, sendImmediately, immediateStepKeys });
  };
  return (
    <OutreachApproveAllConfirmModal
      visible
      copy={copy}
      busy={isBusy}
      resumeNotice={resume}
      singleStep={Boolean(stepKey)}
      sendImmediately={sendImmediately}
      tickedCount={isWhole ? 0 : immediateStepKeys.length}
      {...(isWhole ? { confirms: isEnd ? 'end' : 'plan' } : {})}
      {...(isWhole
        ? {}
        : {
            // Replaces the dialog in the store with a copy that differs in this one field, which
            // renders the modal again.
            onToggleSendImmediately: () =>
              store.setState({ dialog: { ...dialog, sendImmediately: !sendImmediately } }),
          })}
      {...(sendImmediately ? {} : { confirmLabel: isEnd ? '确认结束' : approveLabel })}
      secondaryLabel={stepKey ? '取消' : resume ? '恢复后逐条' : '逐条审批'}
      {...(stepKey ? { tip: STEP_TIP } : resume ? { tip: RESUME_TIP } : {})}
      {...(resumesFirst
        ? {
            onSecondary: () => {
              if (isBusy) return;
              close();
              void board.resumeCard(card);
            },
          }
        : {})}
      onCancel={cancel}
      onConfirm={confirm}
    />
  );
}
