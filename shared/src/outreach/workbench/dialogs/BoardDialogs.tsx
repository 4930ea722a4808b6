import { useMemo } from 'react';
import { ConfirmDialog } from '@/design/controls/modal';
import { useAllTags } from '@/prospects/grouping/use-all-tags';
import { useActiveCompanies } from '@/prospects/store/use-company';
import { OUTREACH_WORK_SWITCH_COPY } from '../../model/work-state';
import { useBatchRun } from '../board/BatchRunProvider';
import { useBoard, useBoardState } from '../board/board-context';
import type { DialogOf } from '../board/dialog';
import { useSharedBoardProps } from '../layout/shared-props';
import { OutreachPoolAddProspectsModal } from '../pickers/OutreachPoolAddProspectsModal';
import { OutreachPoolFilterModal } from '../pickers/OutreachPoolFilterModal';
import { OutreachApproveAllConfirmModal } from './OutreachApproveAllConfirmModal';
import { OutreachBatchApproveConfirmModal } from './OutreachBatchApproveConfirmModal';
import { OutreachBatchSendNowConfirmModal } from './OutreachBatchSendNowConfirmModal';
import { BindMailboxPromptModal } from './BindMailboxPromptModal';
import { OutreachTakeoverDialog } from './OutreachTakeoverDialog';
import { ReturnDialog } from './ReturnDialog';
import { OutreachSendCardNowConfirmModal } from './OutreachSendCardNowConfirmModal';
import { OutreachSendStepNowConfirmModal } from './OutreachSendStepNowConfirmModal';
import { useDialog } from './use-dialog';

/** Renders the dialog that is open over the board. */
export function BoardDialogs() {
  const dialog = useBoardState((state) => state.dialog);
  switch (dialog?.kind) {
    case 'approve':
      return <OutreachApproveAllConfirmModal dialog={dialog} />;
    case 'sendStep':
      return <OutreachSendStepNowConfirmModal dialog={dialog} />;
    case 'sendCard':
      return <OutreachSendCardNowConfirmModal dialog={dialog} />;
    case 'mailbox':
      return <BindMailboxPromptModal dialog={dialog} />;
    case 'takeover':
      return <TakeoverDialog dialog={dialog} />;
    case 'return':
      return <ReturnDialog dialog={dialog} />;
    case 'batchApprove':
      return <OutreachBatchApproveConfirmModal dialog={dialog} />;
    case 'batchSend':
      return <OutreachBatchSendNowConfirmModal dialog={dialog} />;
    case 'resume':
      return <ResumeAgentDialog agentId={dialog.agentId} />;
    case 'filter':
      return <FilterDialog />;
    case 'add':
      return <AddDialog agentId={dialog.agentId} />;
    default:
      return null;
  }
}

function TakeoverDialog({ dialog: { members, agentId } }: { dialog: DialogOf<'takeover'> }) {
  const { memberActions } = useBoard();
  const run = useBatchRun((state) => state.run);
  const { isBusy, close } = useDialog();
  return (
    <OutreachTakeoverDialog
      members={members}
      isBatch={agentId === null}
      busy={isBusy}
      onClose={close}
      onConfirm={(companyTagIds) => {
        if (agentId === null) {
          close();
          return run([{ action: 'human_takeover', label: '人工接管', members, companyTagIds }]);
        }
        // Closes the dialog once it has succeeded.
        const [company] = members;
        return company && memberActions.takeOver(company, agentId, companyTagIds);
      }}
    />
  );
}

function ResumeAgentDialog({ agentId }: { agentId: number }) {
  const { onToggleAgent } = useSharedBoardProps();
  const { close } = useDialog();
  const { title, description, confirm } = OUTREACH_WORK_SWITCH_COPY.resume;
  return (
    <ConfirmDialog
      title={title}
      description={description}
      confirmText={confirm}
      busyText="处理中..."
      onClose={close}
      onConfirm={async () => {
        if (await onToggleAgent(agentId, true)) close();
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
  // The filter's options also need companies that the current filter hides.
  const companies = useActiveCompanies();
  const inPools = useMemo(
    () =>
      companies.filter(({ outreach_agent: agent }) => agent && (agentId === null || agent.id === agentId)),
    [companies, agentId],
  );
  return (
    <OutreachPoolFilterModal
      onClose={close}
      initialCriteria={filter}
      filterOptionMembers={[...inPools, ...(data?.members ?? [])]}
      availableTags={tags}
      resultCount={data?.total ?? 0}
      onApply={(criteria) => void board.applyFilter(criteria)}
    />
  );
}

function AddDialog({ agentId }: { agentId: number }) {
  const { refresh } = useBoard();
  const { close } = useDialog();
  return (
    <OutreachPoolAddProspectsModal
      agentId={agentId}
      onClose={close}
      onEnrolled={() => {
        close();
        return refresh();
      }}
    />
  );
}
