import type { ApiResult } from '@/core/http';
import { emitCrossPlatformEvent } from '@/platform/events';
import { isSame } from '@/platform/rebase';
import { cancelPlanApprovalStep } from '../../approval/cancel';
import { sendPlanApprovalCardNow, sendPlanApprovalStepNow } from '../../approval/send';
import {
  pauseOutreachPoolMember,
  resumeOutreachPoolMember,
  returnOutreachToSea,
  takeOutreachHumanTakeover,
} from '../../calls/members';
import type { OutreachPoolMember } from '../../model/member';
import type { OutreachPlanCard } from '../../model/plan';
import { draftKeyOf } from '../drafts/step-drafts';
import { memberSelectionKey } from '../model/member-key';
import {
  approveCard,
  approveStep,
  markDecided,
  type CardApproval,
  type StepApproval,
} from './approve-actions';
import { busyKeys } from './busy-key';
import { runAction } from './run-action';
import { withoutKeys } from './selection';
import type { Board } from './state';

const draftOf = ({ getProps }: Board, card: OutreachPlanCard, stepKey: string) =>
  getProps().readDrafts().plans[draftKeyOf(card)]?.[stepKey];

/** Actions on one company. Each resolves to whether it succeeded. */
export const createMemberActions = (board: Board) => ({
  approveCard: (card: OutreachPlanCard, approval: CardApproval) => approveCard(board, card, approval),
  approveStep: (card: OutreachPlanCard, stepKey: string, approval: StepApproval) =>
    approveStep(board, card, stepKey, approval),
  cancelStep(card: OutreachPlanCard, stepKey: string) {
    const editsAtPress = draftOf(board, card, stepKey);
    return runAction(board, {
      key: busyKeys.cancelStep(card, stepKey),
      call: () => cancelPlanApprovalStep(card, stepKey),
      successText: '已取消该步骤',
      onDone(openBoard) {
        // The user agreed to lose these edits. If he has typed more before a retry, a notice says that this was lost.
        const hasNewerEdits = !isSame(draftOf(openBoard, card, stepKey), editsAtPress);
        if (!hasNewerEdits) markDecided(openBoard, card, [{ step_key: stepKey }]);
      },
      fallback: '取消失败',
    });
  },
  sendStep: (card: OutreachPlanCard, stepKey: string) =>
    runAction(board, {
      key: busyKeys.sendStep(card, stepKey),
      call: () => sendPlanApprovalStepNow(card, stepKey),
      successText: ({ executed, alreadyDone }) =>
        alreadyDone ? '该邮件已完成发送' : executed ? '邮件已立即发出' : '已进入立即发送队列',
      fallback: '立即发送失败',
      mailboxAgentId: card.agent_id,
    }),
  sendCard: (card: OutreachPlanCard) =>
    runAction(board, {
      key: busyKeys.sendCard(card),
      call: () => sendPlanApprovalCardNow(card),
      successText: ({ promotedCount, executed }) => {
        if (!promotedCount) return '当前没有待立即发送的邮件';
        return executed
          ? `已安排立即发送 ${promotedCount} 封首封邮件`
          : `已将 ${promotedCount} 封首封邮件加入立即发送队列`;
      },
      fallback: '立即发送失败',
      mailboxAgentId: card.agent_id,
    }),
  /** Lets the user approve the steps of a paused company one by one. */
  resumeCard: async (card: OutreachPlanCard) => {
    const { agent_id = 0, company_basic_id = 0 } = card;
    if (agent_id <= 0 || company_basic_id <= 0) return false;
    return runAction(board, {
      key: busyKeys.resumeCard(card),
      call: () => resumeOutreachPoolMember(agent_id, company_basic_id),
      successText: '已恢复触达，可逐条批准',
      fallback: '恢复触达失败',
    });
  },

  togglePause: async (member: OutreachPoolMember, agentId: number) => {
    const companyId = member.company_basic_id;
    const isPaused = member.pool_status === 'paused';
    const change = isPaused ? resumeOutreachPoolMember : pauseOutreachPoolMember;
    return runAction(board, {
      key: busyKeys.member(agentId, companyId, isPaused ? 'resume' : 'pause'),
      call: () => change(agentId, companyId),
      successText: isPaused ? '已启用触达' : '已暂停触达',
      fallback: isPaused ? '启用触达失败' : '暂停触达失败',
    });
  },
  takeOver: (member: OutreachPoolMember, agentId: number, tagIds: number[]) =>
    leavePool(board, member, agentId, {
      action: 'takeover',
      call: () => takeOutreachHumanTakeover(agentId, member.company_basic_id, tagIds),
      successText: '已转为人工接管',
      fallback: '人工接管失败',
    }),
  returnToSea: (member: OutreachPoolMember, agentId: number, reason: string, tagIds: number[]) =>
    leavePool(board, member, agentId, {
      action: 'return',
      call: () => returnOutreachToSea(agentId, member, reason, tagIds),
      successText: '已退回公海',
      fallback: '退回公海失败',
    }),
});
export type MemberActions = ReturnType<typeof createMemberActions>;

/** Ends a search that has found only companies that have now left the pool. Otherwise its empty result would stay. */
export function endSearchFor({ store, search }: Board, keys: readonly string[]): void {
  const { members = [], total = 0 } = store.getState().data ?? {};
  if (
    total &&
    total === members.length &&
    members.every((member) => keys.includes(memberSelectionKey(member)))
  )
    search('');
}

/**
 * Deselects the company, since the next batch would include it again, ends a search that has found only this one, and
 * reloads the prospects' lists, where the user looks for it next. The dialog with the user's input stays open until the
 * action has succeeded.
 */
function leavePool(
  board: Board,
  member: OutreachPoolMember,
  agentId: number,
  {
    action,
    ...rest
  }: { action: 'takeover' | 'return'; call: () => Promise<ApiResult>; successText: string; fallback: string },
): Promise<boolean> {
  return runAction(board, {
    key: busyKeys.member(agentId, member.company_basic_id, action),
    ...rest,
    onRetry: null,
    onDone: (openBoard) => {
      const keys = [memberSelectionKey(member)];
      openBoard.store.setState(({ selected }) => ({ dialog: null, selected: withoutKeys(selected, keys) }));
      endSearchFor(openBoard, keys);
      emitCrossPlatformEvent('customer:refreshCompanies');
    },
  });
}
