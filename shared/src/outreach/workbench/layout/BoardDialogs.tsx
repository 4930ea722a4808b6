import { useMemo, useState } from 'react';
import { GeneralModal } from '@/design/controls/modal';
import { showGlobalToast } from '@/design/theme';
import { useAllTags } from '@/prospects/grouping/use-all-tags';
import { useActiveCompanies } from '@/prospects/store/use-company';
import { emitCrossPlatformEvent } from '@/platform/events';
import { awaitingApprovalSteps } from '../../approval/plan-steps';
import { summarizeSendablePendingEmails } from '../../approval/send-now';
import { readCompaniesInWork } from '../../jobs/pool-batch';
import type { OutreachPoolMember } from '../../model/member';
import { OUTREACH_WORK_SWITCH_COPY } from '../../work-state';
import { useBatchRun } from '../board/BatchRunProvider';
import { useBoard, useBoardState } from '../board/board-context';
import type { BoardDialog } from '../board/dialog';
import { BindMailboxPromptModal } from '../dialogs/BindMailboxPromptModal';
import { OutreachBatchApproveConfirmModal } from '../dialogs/OutreachBatchApproveConfirmModal';
import { OutreachBatchSendNowConfirmModal } from '../dialogs/OutreachBatchSendNowConfirmModal';
import { OutreachReturnToSeaDialog } from '../dialogs/OutreachReturnToSeaDialog';
import { OutreachSendCardNowConfirmModal } from '../dialogs/OutreachSendCardNowConfirmModal';
import { OutreachSendStepNowConfirmModal } from '../dialogs/OutreachSendStepNowConfirmModal';
import { OutreachTakeoverDialog } from '../dialogs/OutreachTakeoverDialog';
import { resolvePoolBatchApproveAction, type WorkbenchBatchJob } from '../model/batch-jobs';
import { groupSelectedMembersByAgent } from '../model/counts';
import { memberSelectionKey, poolMemberKey } from '../model/member-key';
import { OutreachPoolAddProspectsModal } from '../pickers/OutreachPoolAddProspectsModal';
import { OutreachPoolFilterModal } from '../pickers/OutreachPoolFilterModal';
import { ApproveDialog } from './ApproveDialog';
import { useBoardPlace } from './host';
import { useDialog } from './use-dialog';

type Of<Kind extends BoardDialog['kind']> = Extract<BoardDialog, { kind: Kind }>;

/** The one dialog that is open over the board. */
export function BoardDialogs() {
  const dialog = useBoardState((state) => state.dialog);
  switch (dialog?.kind) {
    case 'approve':
      return <ApproveDialog dialog={dialog} />;
    case 'sendStep':
    case 'sendCard':
      return <SendNow dialog={dialog} />;
    case 'mailbox':
      return <Mailbox dialog={dialog} />;
    case 'takeover':
    case 'return':
      return <LeavePool dialog={dialog} />;
    case 'batchApprove':
    case 'batchSend':
      return <Batch dialog={dialog} />;
    case 'resume':
      return <ResumeAgent agentId={dialog.agentId} />;
    case 'filter':
      return <FilterDialog />;
    case 'add':
      return <AddDialog agentId={dialog.agentId} />;
    default:
      return null;
  }
}

function SendNow({ dialog }: { dialog: Of<'sendStep' | 'sendCard'> }) {
  const { deeds } = useBoard();
  const { isBusy, close, cancel } = useDialog();
  const { card } = dialog;
  const confirm = (send: () => unknown) => () => {
    if (isBusy) return;
    close();
    void send();
  };
  const common = { visible: true, busy: isBusy, onCancel: cancel, card };
  if (dialog.kind === 'sendCard')
    return <OutreachSendCardNowConfirmModal {...common} onConfirm={confirm(() => deeds.sendCard(card))} />;
  const { step } = dialog;
  return (
    <OutreachSendStepNowConfirmModal
      {...common}
      step={step}
      onConfirm={confirm(() => deeds.sendStep(card, step.step_key ?? ''))}
    />
  );
}

function Mailbox({ dialog: { agentId, agentName } }: { dialog: Of<'mailbox'> }) {
  const { isOwn, onOpenConfig } = useBoardPlace();
  const { close } = useDialog();
  return (
    <BindMailboxPromptModal
      visible
      isOwn={isOwn(agentId)}
      agentName={agentName}
      onCancel={close}
      onConfirm={() => {
        close();
        const focusField = 'email_account';
        if (onOpenConfig) onOpenConfig(agentId, { focusField });
        else emitCrossPlatformEvent('outreach:workbenchOpenConfig', { agentId, focusField });
      }}
    />
  );
}

function LeavePool({ dialog }: { dialog: Of<'takeover' | 'return'> }) {
  const { deeds, store } = useBoard();
  const run = useBatchRun((state) => state.run);
  const { isBusy, close } = useDialog();
  const { members, isBatch } = dialog;
  const form = { members, isBatch, busy: isBusy, onClose: close };
  const [member] = members;
  const agentId = member?.agent_id ?? store.getState().query.agentId ?? 0;
  /** One company: the dialog stays when it failed. Many: the toolbar tells how it goes. */
  const leave = async (
    job: { action: 'human_takeover' | 'return_to_sea'; label: string; reason?: string },
    companyTagIds: number[],
    single: () => Promise<boolean>,
  ) => {
    if (!member) return false;
    if (!isBatch) return agentId > 0 && single();
    close();
    void run([{ ...job, members, companyTagIds }]);
    return true;
  };
  return dialog.kind === 'takeover' ? (
    <OutreachTakeoverDialog
      {...form}
      onConfirm={(tagIds) =>
        leave({ action: 'human_takeover', label: '人工接管' }, tagIds, async () =>
          member ? deeds.takeOver(member, agentId, tagIds) : false,
        )
      }
    />
  ) : (
    <OutreachReturnToSeaDialog
      {...form}
      onConfirm={(reason, tagIds) =>
        leave({ action: 'return_to_sea', label: '退回公海', reason }, tagIds, async () =>
          member ? deeds.returnToSea(member, agentId, reason, tagIds) : false,
        )
      }
    />
  );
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

function Batch({ dialog }: { dialog: Of<'batchApprove' | 'batchSend'> }) {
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

function ResumeAgent({ agentId }: { agentId: number }) {
  const { onToggleAgent } = useBoardPlace();
  const { close } = useDialog();
  const [isBusy, setBusy] = useState(false);
  const { title, description, confirm } = OUTREACH_WORK_SWITCH_COPY.resume;
  return (
    <GeneralModal
      visible
      type="confirm"
      title={title}
      description={description}
      confirmText={isBusy ? '处理中...' : confirm}
      confirmDisabled={isBusy}
      closable={!isBusy}
      onClose={() => (isBusy ? undefined : close())}
      onConfirm={async () => {
        setBusy(true);
        const isDone = await onToggleAgent?.(agentId, true).catch(() => false);
        setBusy(false);
        if (isDone) close();
      }}
    />
  );
}

function FilterDialog() {
  const board = useBoard();
  const { close } = useDialog();
  const { filter, agentId } = useBoardState(({ query }) => query);
  const data = useBoardState((state) => state.data);
  const tags = useAllTags();
  // The board holds only the first companies that fit the filter in force: others could never be chosen.
  const companies = useActiveCompanies();
  const inPools = useMemo(
    () =>
      companies.filter(({ outreach_agent: agent }) => agent && (agentId === null || agent.id === agentId)),
    [companies, agentId],
  );
  return (
    <OutreachPoolFilterModal
      visible
      onClose={close}
      initialCriteria={filter}
      filterOptionMembers={[...inPools, ...(data?.members ?? [])]}
      availableTags={tags}
      resultCount={data?.total ?? 0}
      onApply={(criteria) => {
        close();
        void board.applyFilter(criteria);
      }}
    />
  );
}

function AddDialog({ agentId }: { agentId: number }) {
  const { refresh } = useBoard();
  const { close } = useDialog();
  return (
    <OutreachPoolAddProspectsModal
      visible
      agentId={agentId}
      onClose={close}
      onEnrolled={() => {
        close();
        return refresh();
      }}
    />
  );
}
