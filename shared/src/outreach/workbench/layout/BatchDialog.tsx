import { useState } from 'react';
import { showGlobalToast } from '@/design/theme';
import { awaitingApprovalSteps } from '../../approval/plan-steps';
import { summarizeSendablePendingEmails } from '../../approval/send-now';
import { readCompaniesInWork } from '../../jobs/pool-batch';
import type { OutreachPoolMember } from '../../model/member';
import { useBatchRun } from '../board/BatchRunProvider';
import { useBoard } from '../board/board-context';
import type { BoardDialog } from '../board/dialog';
import { OutreachBatchApproveConfirmModal } from '../dialogs/OutreachBatchApproveConfirmModal';
import { OutreachBatchSendNowConfirmModal } from '../dialogs/OutreachBatchSendNowConfirmModal';
import { resolvePoolBatchApproveAction, type WorkbenchBatchJob } from '../model/batch-jobs';
import { groupSelectedMembersByAgent } from '../model/counts';
import { memberSelectionKey, poolMemberKey } from '../model/member-key';

interface BatchDialogProps {
  dialog: Extract<BoardDialog, { kind: 'batchApprove' | 'batchSend' }>;
}

/** Those with which another window, or a colleague, has a batch under way. */
async function readInWork(jobs: readonly WorkbenchBatchJob[]): Promise<ReadonlySet<string>> {
  const agents = groupSelectedMembersByAgent(jobs.flatMap(({ members }) => members));
  const keys = await Promise.all(
    agents.map(async ({ agentId }) =>
      (await readCompaniesInWork(agentId)).map((companyId) => poolMemberKey(agentId, companyId)),
    ),
  );
  return new Set(keys.flat());
}

/** What a batch would do with a company by now. */
const firstMails = ({ plan }: OutreachPoolMember) =>
  summarizeSendablePendingEmails(plan).firstStepKeys.join();
const approvalOf = (member: OutreachPoolMember) =>
  [
    resolvePoolBatchApproveAction(member)?.action,
    ...awaitingApprovalSteps(member.plan).map(({ step_key }) => step_key),
  ].join();

const companiesIn = (jobs: readonly WorkbenchBatchJob[]) =>
  jobs.reduce((sum, { members }) => sum + members.length, 0);

/** Asks before a batch begins, and leaves out those that it no longer fits. */
export function BatchDialog({ dialog }: BatchDialogProps) {
  const { store, renewSelected } = useBoard();
  const run = useBatchRun((state) => state.run);
  const isRunning = useBatchRun((state) => state.isRunning);
  const [isReading, setReading] = useState(false);
  const busy = isRunning || isReading;
  const close = () => store.setState({ dialog: null });
  /**
   * The service sends, or approves, whatever is next. A mail may have gone out, or been decided about elsewhere, since the
   * companies were chosen: those are left out.
   */
  const start = async (
    jobs: readonly WorkbenchBatchJob[],
    nextOf: (member: OutreachPoolMember) => string,
    reason: string,
  ) => {
    setReading(true);
    // In this order: what is done with meanwhile shows in the companies.
    const inWork = await readInWork(jobs);
    const isKnown = await renewSelected();
    setReading(false);
    if (!isKnown) return showGlobalToast('加载失败，请重试', 'error');
    close();
    const { selected, query } = store.getState();
    const isAsBefore = (member: OutreachPoolMember) => {
      const key = memberSelectionKey(member, query.agentId);
      const now = selected.get(key);
      return now !== undefined && !inWork.has(key) && nextOf(now) === nextOf(member);
    };
    const left = jobs.map((job) => ({ ...job, members: job.members.filter(isAsBefore) }));
    const gone = companiesIn(jobs) - companiesIn(left);
    if (gone) showGlobalToast(`已跳过 ${gone} 家：${reason}`, 'warning');
    const waiting = left.filter(({ members }) => members.length);
    if (waiting.length) void run(waiting);
  };
  const common = { visible: true, busy, onCancel: () => (busy ? undefined : close()) };
  if (dialog.kind === 'batchApprove') {
    const { jobs, sendImmediately } = dialog;
    const countOf = (action: WorkbenchBatchJob['action']) =>
      jobs.reduce((sum, job) => sum + (job.action === action ? job.members.length : 0), 0);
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
            approvalOf,
            '计划有变动',
          )
        }
      />
    );
  }
  const { members, resumePaused } = dialog;
  return (
    <OutreachBatchSendNowConfirmModal
      {...common}
      {...dialog}
      companyCount={members.length}
      onToggleResumePaused={() => store.setState({ dialog: { ...dialog, resumePaused: !resumePaused } })}
      onConfirm={() =>
        void start(
          [{ action: 'send_now', label: '立即发送', members, resumePaused }],
          firstMails,
          '首封邮件刚刚发出，或计划有变动',
        )
      }
    />
  );
}
