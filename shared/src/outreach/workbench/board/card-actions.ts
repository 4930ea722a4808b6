import type { OutreachPoolMember } from '../../model/member';
import type { OutreachPlanCard } from '../../model/plan';
import type { CardActions } from '../cards/props';
import { beforeApproveAll, beforeApproveStep, type BeforeApproval } from './ask-first';
import type { Deeds } from './deeds';
import type { BoardDialog } from './dialog';
import { isSelectable, toggled, type SelectionRules } from './selection';
import { boardBusyKey, nameOfAgent, type Board } from './state';

/** What the cards ask of the board, as far as the board itself can do it: first the question, then the deed. */
export function createCardActions(board: Board, deeds: Deeds, rules: () => SelectionRules) {
  const { store, host, refresh } = board;
  const open = (dialog: BoardDialog) => store.setState({ dialog });
  const agentOf = (member: OutreachPoolMember) => member.agent_id ?? store.getState().query.agentId ?? 0;
  const isBusy = () => boardBusyKey(board) !== '';

  /** Nothing can be sent without a mailbox: the user is led to it instead. */
  function hasMailbox({ agent_id = 0 }: OutreachPlanCard): boolean {
    const agent = store.getState().data?.agents.find((one) => one.agent_id === agent_id);
    if (agent?.has_mailbox !== false) return true;
    if (agent_id > 0) open({ kind: 'mailbox', agentId: agent_id, agentName: nameOfAgent(host(), agent_id) });
    return false;
  }
  const decide = (before: BeforeApproval, atOnce: (resume: boolean) => unknown) => {
    if (before && 'ask' in before) open(before.ask);
    else if (before) void atOnce(before.atOnce.resume);
  };

  return {
    onToggleSelect: (member) => {
      if (isSelectable(member, rules()))
        store.setState(({ selected, query }) => ({ selected: toggled(selected, member, query.agentId) }));
    },
    onHumanTakeover: (member) => open({ kind: 'takeover', members: [member], isBatch: false }),
    onReturnToSea: (member) => open({ kind: 'return', members: [member], isBatch: false }),
    onPause: (member) => {
      const agentId = agentOf(member);
      if (agentId > 0) void deeds.togglePause(member, agentId);
    },
    onApproveAll: (card, edits, immediateStepKeys) => {
      if (!hasMailbox(card)) return;
      decide(beforeApproveAll(card, edits, immediateStepKeys), (resume) =>
        deeds.approveCard(card, { edits, immediateStepKeys, resume, sendImmediately: false }),
      );
    },
    onApproveStep: (card, stepKey, edits, sendImmediately) => {
      if (!hasMailbox(card)) return;
      decide(beforeApproveStep(card, stepKey, edits, sendImmediately), (resume) =>
        deeds.approveStep(card, stepKey, { edit: edits[stepKey], resume, sendImmediately }),
      );
    },
    onCancelStep: (card, stepKey) => void deeds.cancelStep(card, stepKey),
    onSendStepNow: (card, step) => {
      if (step.step_key && !isBusy() && hasMailbox(card)) open({ kind: 'sendStep', card, step });
    },
    onSendCardNow: (card) => {
      if (!isBusy() && hasMailbox(card)) open({ kind: 'sendCard', card });
    },
    onOpenDetail: (member) => host().onOpenProspectDetail?.(member, agentOf(member)),
    onAdjustPlan: (member, preset) => host().onAdjustPlan?.(agentOf(member), [member], preset),
    onOpenEmailRecords: (member, recordId) =>
      host().onOpenEmailRecords?.(member.company_basic_id, recordId, agentOf(member)),
    onResolved: refresh,
  } satisfies CardActions;
}
