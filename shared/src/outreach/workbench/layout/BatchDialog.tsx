/*
 * Confirms a batch approval or a batch of first mails for several companies. Both branches hand
 * their jobs to start, together with a function that fingerprints a company and a text that says
 * why one may be left out. The fingerprint must cover whatever the batch would act on; anything
 * missing from it could change unnoticed while the dialog is open.
 */
import { awaitingApprovalSteps, stepFingerprint, stepOf } from '../../approval/plan-steps';
import { summarizeSendablePendingEmails } from '../../approval/sendable-mails';
import { hasReplied } from '../../calls/members';
import type { OutreachPoolMember } from '../../model/member';
import { useBoard } from '../board/board-context';
import type { BoardDialog } from '../board/dialog';
import { OutreachBatchApproveConfirmModal } from '../dialogs/OutreachBatchApproveConfirmModal';
import { OutreachBatchSendNowConfirmModal } from '../dialogs/OutreachBatchSendNowConfirmModal';
import { resolvePoolBatchApproveAction, type WorkbenchBatchJob } from '../model/batch-jobs';
import { useBatchStart } from './use-batch-start';
import { useDialog } from './use-dialog';

interface BatchDialogProps {
  /**
   * Extract keeps just these two kinds, so after the check for batchApprove the compiler knows
   * that the rest is batchSend.
   */
  dialog: Extract<BoardDialog, { kind: 'batchApprove' | 'batchSend' }>;
}

/** Fingerprints of what a batch would do with a company. A changed one excludes the company from the batch. */
const fingerprintFirstMails = ({ plan, reviews }: OutreachPoolMember) =>
  [
    hasReplied({ reviews }),
    ...summarizeSendablePendingEmails(plan).firstStepKeys.map((key) =>
      stepFingerprint(stepOf(plan ?? {}, key)),
    ),
  ].join();
/**
 * Includes the action as well as the waiting steps, so a company whose steps are unchanged but
 * that would now be handed over instead of approved also differs.
 */
const fingerprintApproval = (member: OutreachPoolMember) =>
  [
    resolvePoolBatchApproveAction(member)?.action,
    ...awaitingApprovalSteps(member.plan).map(stepFingerprint),
  ].join();

/** Confirms a batch. Companies that have changed since the dialog opened are left out. */
export function BatchDialog({ dialog }: BatchDialogProps) {
  const { store } = useBoard();
  const { isBusy, close } = useDialog();
  const { isReading, start } = useBatchStart();
  // Covers the reading that start does as well as running work, so the dialog can be neither
  // confirmed twice nor cancelled in between.
  const busy = isBusy || isReading;
  const common = { visible: true, busy, onCancel: () => (busy ? undefined : close()) };
  if (dialog.kind === 'batchApprove') {
    const { jobs, sendImmediately } = dialog;
    // Adds up companies, not jobs: two takeover jobs with 3 and 1 companies give 4.
    const countOf = (action: WorkbenchBatchJob['action']) =>
      jobs.reduce((sum, job) => sum + (job.action === action ? job.members.length : 0), 0);
    // The send-now choice is held once for the whole dialog and copied into each job only on
    // confirmation, so toggling it leaves the jobs untouched.
    return (
      <OutreachBatchApproveConfirmModal
        {...common}
        {...dialog}
        takeoverCount={countOf('human_takeover')}
        returnCount={countOf('return_to_sea')}
        onToggleSendImmediately={() =>
          store.setState({ dialog: { ...dialog, sendImmediately: !sendImmediately } })
        }
        onConfirm={() =>
          void start(
            jobs.map((job) => ({ ...job, sendImmediately })),
            fingerprintApproval,
            '计划有变动',
          )
        }
      />
    );
  }
  const { members, resumePaused } = dialog;
  // All companies go into a single job. companyCount includes those without a sendable mail, as
  // the toolbar passes the full selection.
  return (
    <OutreachBatchSendNowConfirmModal
      {...common}
      {...dialog}
      companyCount={members.length}
      onToggleResumePaused={() => store.setState({ dialog: { ...dialog, resumePaused: !resumePaused } })}
      onConfirm={() =>
        void start(
          [{ action: 'send_now', label: '立即发送', members, resumePaused }],
          fingerprintFirstMails,
          '首封邮件刚刚发出，或计划有变动',
        )
      }
    />
  );
}
