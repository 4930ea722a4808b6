/*
 * Turns the single `dialog` entry of the board state into the matching modal and connects its
 * buttons to the board's actions. As the state holds one dialog at a time, opening another
 * replaces the current one. Actions for one company go through `memberActions`, whereas actions
 * for several go through the batch runner. Some dialogs close before their work starts, while
 * others hand the result back to the modal, so the order of `close` and the action matters in each
 * handler.
 */
import { useMemo } from 'react';
import { ConfirmDialog } from '@/design/controls/modal';
import { useAllTags } from '@/prospects/grouping/use-all-tags';
import { useActiveCompanies } from '@/prospects/store/use-company';
import { emitCrossPlatformEvent } from '@/platform/events';
import { OUTREACH_WORK_SWITCH_COPY } from '../../model/work-state';
import { useBatchRun } from '../board/BatchRunProvider';
import { useBoard, useBoardState } from '../board/board-context';
import type { BoardDialog } from '../board/dialog';
import { BindMailboxPromptModal } from '../dialogs/BindMailboxPromptModal';
import { OutreachReturnToSeaDialog } from '../dialogs/OutreachReturnToSeaDialog';
import { OutreachSendCardNowConfirmModal } from '../dialogs/OutreachSendCardNowConfirmModal';
import { OutreachSendStepNowConfirmModal } from '../dialogs/OutreachSendStepNowConfirmModal';
import { OutreachTakeoverDialog } from '../dialogs/OutreachTakeoverDialog';
import { resolvePoolAdvice } from '../model/reviews';
import { OutreachPoolAddProspectsModal } from '../pickers/OutreachPoolAddProspectsModal';
import { OutreachPoolFilterModal } from '../pickers/OutreachPoolFilterModal';
import { ApproveDialog } from './ApproveDialog';
import { BatchDialog } from './BatchDialog';
import { useSharedBoardProps } from './shared-props';
import { useBatchStart } from './use-batch-start';
import { useDialog } from './use-dialog';

/**
 * Picks the variants of the dialog union by their kind, so that each component below receives the
 * fields of its own dialog without casts.
 */
type DialogOf<Kind extends BoardDialog['kind']> = Extract<BoardDialog, { kind: Kind }>;

/** Renders the dialog that is open over the board. */
export function BoardDialogs() {
  const dialog = useBoardState((state) => state.dialog);
  // With no dialog open the kind is undefined and the default branch renders nothing. Closing
  // therefore unmounts the modal and drops its local state.
  switch (dialog?.kind) {
    case 'approve':
      return <ApproveDialog dialog={dialog} />;
    case 'sendStep':
    case 'sendCard':
      return <SendNowDialog dialog={dialog} />;
    case 'mailbox':
      return <MailboxDialog dialog={dialog} />;
    case 'takeover':
      return <TakeoverDialog dialog={dialog} />;
    case 'return':
      return <ReturnDialog dialog={dialog} />;
    case 'batchApprove':
    case 'batchSend':
      return <BatchDialog dialog={dialog} />;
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

function SendNowDialog({ dialog }: { dialog: DialogOf<'sendStep' | 'sendCard'> }) {
  const { memberActions } = useBoard();
  const { isBusy, close, cancel } = useDialog();
  const { card } = dialog;
  // Wraps a send action into a click handler. The busy check keeps a second action from starting,
  // and the dialog closes before the send begins, so it can't show the outcome: the result of
  // `send` is dropped here.
  const confirm = (send: () => unknown) => () => {
    if (isBusy) return;
    close();
    void send();
  };
  // `visible` can be constant because the component is mounted only while its dialog is open.
  const common = { visible: true, busy: isBusy, onCancel: cancel, card };
  if (dialog.kind === 'sendCard')
    return (
      <OutreachSendCardNowConfirmModal {...common} onConfirm={confirm(() => memberActions.sendCard(card))} />
    );
  // The branch above has returned for `sendCard`, which narrows the union to `sendStep`, the kind
  // that carries a step.
  const { step } = dialog;
  return (
    <OutreachSendStepNowConfirmModal
      {...common}
      step={step}
      onConfirm={confirm(() => memberActions.sendStep(card, step.step_key ?? ''))}
    />
  );
}

function MailboxDialog({ dialog: { agentId, agentName } }: { dialog: DialogOf<'mailbox'> }) {
  const { isOwn, onOpenConfig } = useSharedBoardProps();
  const { close } = useDialog();
  return (
    <BindMailboxPromptModal
      visible
      isOwn={isOwn(agentId)}
      agentName={agentName}
      onCancel={close}
      onConfirm={() => {
        // Closes first, since the configuration opens elsewhere and this prompt would otherwise
        // remain in the board state.
        close();
        const focusField = 'email_account';
        // Without a handler from the host the request goes out as a platform event with the same
        // assistant and field, so both ways ask for the mailbox field to be focused.
        if (onOpenConfig) onOpenConfig(agentId, { focusField });
        else emitCrossPlatformEvent('outreach:workbenchOpenConfig', { agentId, focusField });
      }}
    />
  );
}

interface LeavePoolProps {
  dialog: DialogOf<'takeover' | 'return'>;
}

/**
 * The dialog's only company with its assistant; null if there are several. For one company the dialog stays open on failure;
 * for several the toolbar shows the progress.
 */
function useSingleCompany({ members: [member], isBatch }: LeavePoolProps['dialog']) {
  const selectedAgentId = useBoardState(({ query }) => query.agentId);
  // The member's own assistant wins over the one selected on the board. A member without one, on a
  // board that shows assistant 7, gives 7; on a board that shows all assistants it gives 0, which
  // the next line rejects.
  const agentId = member?.agent_id ?? selectedAgentId ?? 0;
  // `isBatch` counts as well as the number of members: a batch that holds just one company still
  // takes the batch path.
  return member && !isBatch && agentId > 0 ? { member, agentId } : null;
}

function TakeoverDialog({ dialog }: LeavePoolProps) {
  const { memberActions } = useBoard();
  const run = useBatchRun((state) => state.run);
  const { isBusy, close } = useDialog();
  const single = useSingleCompany(dialog);
  const { members, isBatch } = dialog;
  // The boolean tells the modal whether the takeover was accepted. For a single company it is the
  // real result of the action; for a batch it only means that the run was started.
  const takeOver = async (companyTagIds: number[]): Promise<boolean> => {
    if (single) return memberActions.takeOver(single.member, single.agentId, companyTagIds);
    // Not a batch, yet no company with a usable assistant: nothing is sent and the modal is told
    // that it failed.
    if (!isBatch) return false;
    // The batch isn't awaited, so the dialog must go away now; `true` is returned before any
    // company has been processed.
    close();
    void run([{ action: 'human_takeover', label: '人工接管', members, companyTagIds }]);
    return true;
  };
  return (
    <OutreachTakeoverDialog
      members={members}
      isBatch={isBatch}
      busy={isBusy}
      onClose={close}
      onConfirm={takeOver}
    />
  );
}

function ReturnDialog({ dialog }: LeavePoolProps) {
  const { memberActions } = useBoard();
  const { isReading, start } = useBatchStart();
  const { isBusy, close } = useDialog();
  const single = useSingleCompany(dialog);
  const { members, isBatch } = dialog;
  // Unlike the takeover, a batch here doesn't close the dialog itself but returns the result of
  // `start`. Until then `isReading` keeps the modal busy, in addition to the board's own busy
  // state.
  const returnToSea = async (reason: string, companyTagIds: number[]): Promise<boolean> => {
    if (single) return memberActions.returnToSea(single.member, single.agentId, reason, companyTagIds);
    if (!isBatch) return false;
    // Leaves out companies whose customer has replied since.
    return start(
      [{ action: 'return_to_sea', label: '退回公海', reason, members, companyTagIds }],
      (company) => (resolvePoolAdvice(company).kind === 'handoff' ? 'replied' : 'silent'),
      '客户刚刚回复，或计划有变动',
    );
  };
  return (
    <OutreachReturnToSeaDialog
      members={members}
      isBatch={isBatch}
      busy={isBusy || isReading}
      onClose={close}
      onConfirm={returnToSea}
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
        // Closes only if the switch reports success. A rejected promise becomes `false`, and a
        // missing `onToggleAgent` gives undefined because the optional call also skips `catch`; in
        // both cases the dialog stays open.
        if (await onToggleAgent?.(agentId, true).catch(() => false)) close();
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
  // Companies without an assistant are left out. With assistant 5 selected only those with
  // `agent.id` 5 remain; with null the companies of all assistants do. The listed members are
  // appended later without removing duplicates, so a company can occur in both parts.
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
        // Closes before the reload starts, so that the list can be seen while it loads.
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
        // The promise of `refresh` is returned to the picker, so the picker can wait for the
        // reload although its dialog has already been closed.
        close();
        return refresh();
      }}
    />
  );
}
