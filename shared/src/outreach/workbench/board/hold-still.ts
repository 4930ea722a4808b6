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

const find = (members: readonly OutreachPoolMember[], key: string | undefined) =>
  members.find((member) => memberSelectionKey(member) === key);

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

    keepEdited: (now: BoardData, before: BoardData | null): BoardData => {
      const edited = hand.typing && before && find(before.members, hand.typing);
      if (!edited) return now;
      const place = now.members.findIndex((member) => memberSelectionKey(member) === hand.typing);
      const members = [...now.members];
      if (place >= 0) members[place] = edited;
      else members.splice(before.members.indexOf(edited), 0, edited);
      return { ...now, members };
    },
    whoLeft: (before: BoardData | null, now: BoardData): LeftMember | null => {
      const { pointed } = hand;
      const member = find(shown(), pointed?.key);
      if (!pointed || !member || !before) return null;
      if (!find(before.members, pointed.key) || find(now.members, pointed.key)) return null;
      const own = before.members.filter(({ agent_id }) => agent_id === member.agent_id);
      return {
        agentId: Number(member.agent_id),
        name: poolCompanyName(member),
        height: pointed.height,
        place: own.indexOf(member),
      };
    },
  };
}
export type Stillness = ReturnType<typeof createStillness>;
