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
  /** The pointer is over the list, or an element in it has the focus. */
  isOverList: boolean;
  hovered: { key: string; height: number } | null;
  /** The company whose text the user is editing. */
  editedKey: string | null;
}
export const NO_INTERACTION: Interaction = { isOverList: false, hovered: null, editedKey: null };

const keyOf = (member: OutreachPoolMember) => memberSelectionKey(member);
const find = (members: readonly OutreachPoolMember[], key: string | undefined) =>
  members.find((member) => keyOf(member) === key);

/** A company whose mail is being edited, updated only with what can no longer be edited. */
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

/** Whether the placeholder of a removed company is still right: not if the company is back or its list was empty. */
export const isStillRemoved = ({ key, agentId }: RemovedMember, { members }: BoardData): boolean =>
  !find(members, key) && members.some(({ agent_id }) => agent_id === agentId);

/**
 * Keeps the list stable during background updates: the order is preserved, a removed company leaves a placeholder
 * until the pointer moves away, and the text of a company whose mail is being edited changes only after the field loses focus.
 */
export function createListFreeze(visibleMembers: () => readonly OutreachPoolMember[]) {
  let interaction = NO_INTERACTION;
  return {
    getInteraction: () => interaction,
    setInteraction: (change: Partial<Interaction>) => {
      interaction = { ...interaction, ...change };
    },
    isFrozen: () => interaction.isOverList || interaction.editedKey !== null,

    /**
     * Updates the records but keeps their order. The company being edited stays, even if it is no longer in the list.
     */
    keepPositions: (
      items: readonly OutreachPoolMember[],
      before: readonly OutreachPoolMember[],
    ): readonly OutreachPoolMember[] => {
      const { editedKey } = interaction;
      if (!interaction.isOverList && editedKey === null) return items;
      const edited = find(before, editedKey ?? '');
      const latest = find(items, editedKey ?? '');
      const others = edited ? items.filter((member) => member !== latest) : items;
      const kept = edited ? [latest ? withDecisions(edited, latest) : edited] : [];
      return keepOrder([...others, ...kept], keyOf, before.map(keyOf));
    },
    findRemovedMember: (oldData: BoardData, newData: BoardData): RemovedMember | null => {
      const { hovered } = interaction;
      const member = find(oldData.members, hovered?.key);
      const wasVisible = member && visibleMembers().includes(member);
      if (!hovered || !wasVisible || find(newData.members, hovered.key)) return null;
      const agentMembers = oldData.members.filter(({ agent_id }) => agent_id === member.agent_id);
      return {
        key: hovered.key,
        // The total falls if a company leaves the list.
        isOnLaterPage: newData.total >= oldData.total,
        agentId: Number(member.agent_id),
        name: poolCompanyName(member),
        height: hovered.height,
        index: agentMembers.indexOf(member),
      };
    },
  };
}
export type ListFreeze = ReturnType<typeof createListFreeze>;
