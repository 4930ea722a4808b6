import { keepOrder } from '@/platform/keep-order';
import type { OutreachPoolMember } from '../../model/member';
import { memberSelectionKey } from '../model/member-key';
import { poolCompanyName } from '../model/pool-status';
import type { BoardData } from './answer';
import type { LeftMember } from './state';

/** Where the user's hand is. Keys are those of companies. */
export interface Hand {
  /** The pointer rests on the list, or something in it has the focus. */
  isOnList: boolean;
  pointed: { key: string; height: number } | null;
  /** A text of this company is being written. */
  typing: string | null;
}
export const HAND_AWAY: Hand = { isOnList: false, pointed: null, typing: null };

const keyOf = (member: OutreachPoolMember) => memberSelectionKey(member);
const find = (members: readonly OutreachPoolMember[], key: string | undefined) =>
  members.find((member) => keyOf(member) === key);

/**
 * Answers that come by themselves move nothing under the user's hand: the order stays, a company that leaves keeps its place
 * until the pointer goes, and one whose mail is being written changes only when the field is left.
 */
export function createStillness(shown: () => readonly OutreachPoolMember[]) {
  let hand = HAND_AWAY;
  return {
    hand: () => hand,
    move: (next: Hand) => {
      hand = next;
    },
    isHeld: () => hand.isOnList || hand.typing !== null,

    /** New records in the places of the old ones; the one that is written in stays whole, though it may have left. */
    settle: (
      items: readonly OutreachPoolMember[],
      before: readonly OutreachPoolMember[],
    ): readonly OutreachPoolMember[] => {
      const { typing } = hand;
      if (!hand.isOnList && typing === null) return items;
      const edited = find(before, typing ?? '');
      const others = edited ? items.filter((member) => memberSelectionKey(member) !== typing) : items;
      return keepOrder(edited ? [...others, edited] : others, keyOf, before.map(keyOf));
    },
    whoLeft: (before: BoardData, now: BoardData): LeftMember | null => {
      const { pointed } = hand;
      const member = find(shown(), pointed?.key);
      if (!pointed || !member) return null;
      if (!find(before.members, pointed.key) || find(now.members, pointed.key)) return null;
      const own = before.members.filter(({ agent_id }) => agent_id === member.agent_id);
      return {
        isFurtherDown: now.total >= before.total,
        agentId: Number(member.agent_id),
        name: poolCompanyName(member),
        height: pointed.height,
        place: own.indexOf(member),
      };
    },
  };
}
export type Stillness = ReturnType<typeof createStillness>;
