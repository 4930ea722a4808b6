import { pause, TIME_TO_NOTICE_MS } from '@/platform/pause';
import { awaitingApprovalSteps } from '../../approval/plan-steps';
import type { OutreachPoolMember } from '../../model/member';
import type { OutreachPlanCard } from '../../model/plan';
import type { CardActions } from '../cards/props';
import type { MemberActions } from './member-actions';
import type { BoardDialog } from './dialog';
import { memberSelectionKey } from '../model/member-key';
import { isPlanApprovalCardPaused } from '../model/pool-status';
import { needsConfirmation } from './needs-confirmation';
import { isSelectable, toggleMember } from './selection';
import { nameOfAgent, type Board } from './state';

const agentOf = ({ agent_id = 0 }: OutreachPoolMember) => agent_id;

/** The callbacks of the cards: open a confirmation dialog where one is needed, else run the action. */
export function createCardActions(board: Board, memberActions: MemberActions) {
  const { store, getProps, refresh } = board;
  const open = (dialog: BoardDialog) => store.setState({ dialog });

  /** Returns false and opens the mailbox dialog if the assistant has no mailbox to send from. */
  function ensureMailbox({ agent_id = 0 }: OutreachPlanCard): boolean {
    const agent = store.getState().data?.agents.find((one) => one.agent_id === agent_id);
    if (agent?.has_mailbox !== false) return true;
    if (agent_id > 0)
      open({ kind: 'mailbox', agentId: agent_id, agentName: nameOfAgent(getProps(), agent_id) });
    return false;
  }

  /** Companies that were just paused. Their button now resumes them, which a second press does not mean. */
  const justPaused = new Set<string>();
  async function togglePause(member: OutreachPoolMember): Promise<void> {
    const key = memberSelectionKey(member);
    if (justPaused.has(key)) return;
    const toggling = memberActions.togglePause(member, agentOf(member));
    if (member.pool_status === 'paused') return;
    justPaused.add(key);
    if (await toggling) await pause(TIME_TO_NOTICE_MS);
    justPaused.delete(key);
  }

  return {
    onToggleSelect: (member) => {
      if (isSelectable(member, getProps().isReadOnly))
        store.setState(({ selected }) => ({ selected: toggleMember(selected, member) }));
    },
    onHumanTakeover: (member) => open({ kind: 'takeover', members: [member], agentId: agentOf(member) }),
    onReturnToSea: (member) => open({ kind: 'return', members: [member], agentId: agentOf(member) }),
    onPause: (member) => void togglePause(member),
    onApproveAll: (card, edits, immediateStepKeys) => {
      if (!awaitingApprovalSteps(card).length || !ensureMailbox(card)) return;
      const approval = { edits, immediateStepKeys, sendImmediately: false };
      if (needsConfirmation(card)) open({ kind: 'approve', card, ...approval });
      else void memberActions.approveCard(card, { ...approval, resume: false });
    },
    onApproveStep: (card, stepKey, edits, sendImmediately) => {
      if (!ensureMailbox(card)) return;
      if (needsConfirmation(card, stepKey))
        open({ kind: 'approve', card, stepKey, edits, immediateStepKeys: [], sendImmediately });
      else
        void memberActions.approveStep(card, stepKey, {
          edit: edits[stepKey],
          // No dialog opens for a step that no longer awaits approval, so the company can still be paused here.
          resume: isPlanApprovalCardPaused(card),
          sendImmediately,
        });
    },
    onCancelStep: (card, stepKey) => void memberActions.cancelStep(card, stepKey),
    onSendStepNow: (card, step) => {
      if (ensureMailbox(card)) open({ kind: 'sendStep', card, step });
    },
    onSendCardNow: (card) => {
      if (ensureMailbox(card)) open({ kind: 'sendCard', card });
    },
    onOpenDetail: (member) => getProps().onOpenProspectDetail(member, agentOf(member)),
    onAdjustPlan: (member, preset) => getProps().onAdjustPlan(agentOf(member), [member], preset),
    onOpenEmailRecords: (member, recordId) =>
      getProps().onOpenEmailRecords(member.company_basic_id, recordId, agentOf(member)),
    onResolved: refresh,
  } satisfies CardActions;
}
