import { keepOrder } from '@/platform/keep-order';
import { isAwaitingApproval, stepsOfPlan } from '../../approval/plan-steps';
import type { OutreachPoolMember } from '../../model/member';
import type { OutreachPlanStep } from '../../model/plan';
import { memberSelectionKey } from '../model/member-key';
import { poolCompanyName } from '../model/pool-status';
import type { BoardData } from './board-data';
import type { RemovedMember } from './state';

/** How the user is interacting with the list. Keys are `memberSelectionKey`s. */
interface Interaction {
  /** The pointer is over the list. */
  isOverList: boolean;
  hovered: { key: string; height: number } | null;
  /** The company whose text the user is editing. */
  editedKey: string | null;
}
export const NO_INTERACTION: Interaction = { isOverList: false, hovered: null, editedKey: null };

const keyOf = (member: OutreachPoolMember) => memberSelectionKey(member);
const find = (members: readonly OutreachPoolMember[], key: string | null | undefined) =>
  members.find((member) => keyOf(member) === key);

/** Updates a company whose mail is being edited: only with decided steps, whose texts can no longer be edited. */
export function withDecisions(edited: OutreachPoolMember, latest: OutreachPoolMember): OutreachPoolMember {
  const { plan } = edited;
  if (!plan) return edited;
  const decided = stepsOfPlan(latest.plan).filter((step) => !isAwaitingApproval(step));
  const update = (step: OutreachPlanStep) =>
    decided.find(({ step_key }) => step_key === step.step_key) ?? step;
  return {
    ...edited,
    plan: {
      ...plan,
      ...(plan.steps ? { steps: plan.steps.map(update) } : {}),
      ...(plan.all_steps ? { all_steps: plan.all_steps.map(update) } : {}),
    },
  };
}

/**
 * Keeps the list stable during background updates: the order is preserved, a removed company leaves a placeholder
 * until the pointer moves away, and the text of a company whose mail is being edited changes only after the field loses focus.
 */
export function createListFreeze(getVisibleMembers: () => readonly OutreachPoolMember[]) {
  let interaction = NO_INTERACTION;
  const isFrozen = () => interaction.isOverList || interaction.editedKey !== null;

  /** Returns the company under the pointer if it is missing in the new data. */
  function findRemovedMember(oldData: BoardData, newData: BoardData): RemovedMember | null {
    const { hovered } = interaction;
    const member = find(oldData.members, hovered?.key);
    const wasVisible = member && getVisibleMembers().includes(member);
    if (!hovered || !wasVisible || find(newData.members, hovered.key)) return null;
    const agentMembers = oldData.members.filter(({ agent_id }) => agent_id === member.agent_id);
    return {
      key: hovered.key,
      // If the company had left the list, the total would have fallen.
      isOnLaterPage: newData.total >= oldData.total,
      agentId: Number(member.agent_id),
      name: poolCompanyName(member),
      height: hovered.height,
      index: agentMembers.indexOf(member),
    };
  }

  return {
    getInteraction: () => interaction,
    setInteraction: (change: Partial<Interaction>) => {
      interaction = { ...interaction, ...change };
    },
    isFrozen,

    /**
     * Updates the records but keeps their order. The company being edited stays, even if it is no longer in the list.
     */
    keepPositions: (
      items: readonly OutreachPoolMember[],
      before: readonly OutreachPoolMember[],
    ): readonly OutreachPoolMember[] => {
      if (!isFrozen()) return items;
      const order = before.map(keyOf);
      const edited = find(before, interaction.editedKey);
      if (!edited) return keepOrder(items, keyOf, order);
      const latest = find(items, interaction.editedKey);
      const others = items.filter((member) => member !== latest);
      return keepOrder([...others, latest ? withDecisions(edited, latest) : edited], keyOf, order);
    },

    /** Returns the placeholder to show after a load: for a company that was removed now, else the current one. */
    updateRemovedMember: (
      current: RemovedMember | null,
      oldData: BoardData,
      newData: BoardData,
    ): RemovedMember | null => {
      const removed = findRemovedMember(oldData, newData) ?? current;
      if (!removed) return null;
      const isBack = find(newData.members, removed.key) !== undefined;
      const isListEmpty = !newData.members.some(({ agent_id }) => agent_id === removed.agentId);
      return isBack || isListEmpty ? null : removed;
    },
  };
}
export type ListFreeze = ReturnType<typeof createListFreeze>;
