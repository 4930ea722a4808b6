/*
 * Offers the actions for the selected companies. Pausing and resuming run at once, while handing
 * over, returning, sending and approving first open a dialog through the board's store. What each
 * button can do is worked out from the selection on each render, so a button with nothing to act
 * on is disabled. Approval additionally leaves out companies whose mails the user has edited
 * locally.
 */
import { showGlobalToast } from '@/design/theme';
import { Button } from '@/design/controls/button';
import { groupPoolBatchSendNowTargets } from '../../approval/sendable-mails';
import type { OutreachPoolMember } from '../../model/member';
import { useBatchRun } from '../board/BatchRunProvider';
import { useBoard } from '../board/board-context';
import { hasLocalEdits } from '../drafts/edits';
import { useStepDrafts } from '../drafts/StepDraftsProvider';
import { groupPoolBatchApproveJobs } from '../model/batch-jobs';
import styles from './toolbar.module.css';
import { useDialog } from '../dialogs/use-dialog';

/** Actions for all selected companies. */
export function BatchToolbar({ members }: { members: OutreachPoolMember[] }) {
  const { store } = useBoard();
  const run = useBatchRun((state) => state.run);
  const { isBusy } = useDialog();
  const drafts = useStepDrafts();
  const pendingJobs = groupPoolBatchApproveJobs(members);
  const sending = groupPoolBatchSendNowTargets(members);
  const sendableCount = sending.sendableMembers.length;
  // One company that is not paused is enough to offer pausing: two paused and one active give
  // 暂停触达, which then runs for all three.
  const isPaused = members.every(({ pool_status }) => pool_status === 'paused');

  // Returns the click handler for the given kind, so both leave buttons share it.
  const openLeaveDialog = (kind: 'takeover' | 'return') => () =>
    store.setState({ dialog: { kind, members, agentId: null } });
  // The warning does not stop the action; the dialog opens right after it.
  const sendNow = () => {
    const skippedCount = sending.skippedMembers.length;
    if (skippedCount) showGlobalToast(`已跳过 ${skippedCount} 家无待立即发送邮件的潜客`, 'warning');
    // With the skipped companies, which the dialog counts.
    store.setState({ dialog: { kind: 'batchSend', members, resumePaused: false } });
  };
  const approve = () => {
    // A batch sends the service's texts, not the user's local edits.
    const currentDrafts = drafts.getState();
    // Only companies due for approval are checked. Those that the batch would hand over or return
    // stay in, even with local edits, because their texts are not sent.
    const editedMembers = pendingJobs
      .flatMap((job) => (job.action === 'approve' ? job.members : []))
      .filter(({ plan }) => hasLocalEdits(currentDrafts, plan));
    if (editedMembers.length)
      showGlobalToast(`${editedMembers.length} 家的邮件你已修改，请在卡片上逐家批准`, 'warning');
    // Groups again from the remaining companies, so that no job contains an edited one. With 5
    // approvable companies of which 2 are edited, the warning says 2 and the dialog gets 3; if all
    // are edited, no dialog opens. includes compares by identity, so the grouping must return the
    // same member objects that it was given.
    const jobs = groupPoolBatchApproveJobs(members.filter((member) => !editedMembers.includes(member)));
    if (jobs.length) store.setState({ dialog: { kind: 'batchApprove', jobs, sendImmediately: false } });
  };
  // Sending needs at least one sendable company and approving at least one job; the other actions
  // depend only on whether something is running.
  return (
    <div className={styles.batch} role="group" aria-label="批量操作">
      <Button size="small" tone="quiet" disabled={isBusy} onClick={openLeaveDialog('takeover')}>
        人工接管
      </Button>
      <Button size="small" tone="quiet" disabled={isBusy} onClick={openLeaveDialog('return')}>
        退回公海
      </Button>
      <Button
        size="small"
        disabled={isBusy}
        onClick={() =>
          void run([
            isPaused
              ? { action: 'resume', label: '恢复触达', members }
              : { action: 'pause', label: '暂停触达', members },
          ])
        }
      >
        {isPaused ? '恢复触达' : '暂停触达'}
      </Button>
      <Button size="small" disabled={isBusy || !sendableCount} onClick={sendNow}>
        批量立即发送{sendableCount ? ` (${sendableCount})` : ''}
      </Button>
      <Button size="small" tone="primary" disabled={isBusy || !pendingJobs.length} onClick={approve}>
        批量批准
      </Button>
    </div>
  );
}
