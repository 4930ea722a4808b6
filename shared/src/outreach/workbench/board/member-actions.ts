import type { ApiResult } from '@/core/http';
import { showGlobalToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import {
  approvePlanApprovalCard,
  approvePlanApprovalStep,
  cancelPlanApprovalStep,
  sendPlanApprovalCardNow,
  sendPlanApprovalStepNow,
} from '../../approval/approve';
import { awaitingApprovalSteps, stepOf } from '../../approval/plan-steps';
import {
  pauseOutreachPoolMember,
  resumeOutreachPoolMember,
  returnOutreachToSea,
  takeOutreachHumanTakeover,
} from '../../calls/members';
import type { OutreachPoolMember } from '../../model/member';
import type { OutreachPlanCard, OutreachPlanStep } from '../../model/plan';
import type { StepEdits } from '../cards/props';
import { approvalOf, draftsOfPlan, findUnfinished } from '../drafts/edits';
import { draftKeyOf } from '../drafts/step-drafts';
import { memberSelectionKey } from '../model/member-key';
import { isConfirmedAsWhole } from './approval-start';
import { busyKey } from './busy-key';
import { runAction } from './run-action';
import { withoutKeys } from './selection';
import type { Board } from './state';

interface ApproveCard {
  edits: StepEdits;
  immediateStepKeys: string[];
  sendImmediately: boolean;
  resume: boolean;
}
interface ApproveStep {
  edit: StepEdits[string] | undefined;
  sendImmediately: boolean;
  resume: boolean;
}
const APPROVED: Partial<Record<string, string>> = {
  plan: '计划已确认，请继续批准邮件',
  exit: '已确认结束',
};

/**
 * Repeats an approval after "重试" with what the card holds now: the user may have changed a mail or a tick since the first
 * attempt.
 */
function retryApproval(
  { getProps }: Board,
  card: OutreachPlanCard,
  steps: readonly OutreachPlanStep[],
  approve: (latest: ReturnType<typeof approvalOf>) => unknown,
): void {
  const { plans = {}, pictureUploads = {} } = getProps().readDrafts?.() ?? {};
  const drafts = draftsOfPlan({ plans }, card);
  const unfinished = findUnfinished(steps, drafts, pictureUploads[draftKeyOf(card)]);
  if (unfinished) showGlobalToast(unfinished.text, 'warning');
  else approve(approvalOf(card, drafts));
}

const keysOf = (steps: readonly OutreachPlanStep[]) => steps.map(({ step_key = '' }) => step_key);
/** The user knows what became of his edits: they were sent, or given up with a cancellation. */
const markDecided =
  (card: OutreachPlanCard, stepKeys: readonly string[]) =>
  ({ getProps }: Board): void => {
    const { plans = {}, change } = getProps().readDrafts?.() ?? {};
    const workflow = draftKeyOf(card);
    for (const key of stepKeys) if (plans[workflow]?.[key]) change?.(workflow, key, { isDecided: true });
  };

const approveCard =
  (board: Board) =>
  (card: OutreachPlanCard, how: ApproveCard): Promise<boolean> => {
    const { edits, resume, sendImmediately, immediateStepKeys } = how;
    return runAction(board, {
      key: busyKey.approveCard(card),
      call: () =>
        approvePlanApprovalCard(card, edits, {
          immediateStepKeys,
          ...(resume ? { resumeIfPaused: true } : {}),
          ...(sendImmediately ? { sendImmediately: true } : {}),
        }),
      successText: APPROVED[card.kind ?? ''] ?? '已批准全部步骤',
      onDone: markDecided(card, isConfirmedAsWhole(card) ? [] : keysOf(awaitingApprovalSteps(card))),
      onRetry: (openBoard) =>
        retryApproval(
          openBoard,
          card,
          isConfirmedAsWhole(card) ? [] : awaitingApprovalSteps(card),
          (latest) => approveCard(openBoard)(card, { ...how, ...latest }),
        ),
      fallback: '批准失败',
      mailboxAgentId: card.agent_id,
    });
  };

const approveStep =
  (board: Board) =>
  (card: OutreachPlanCard, stepKey: string, how: ApproveStep): Promise<boolean> => {
    const { edit, resume, sendImmediately } = how;
    return runAction(board, {
      key: busyKey.approveStep(card, stepKey),
      call: () =>
        approvePlanApprovalStep(card, stepOf(card, stepKey), edit, {
          resumeIfPaused: resume,
          sendImmediately,
        }),
      successText: sendImmediately ? '已批准并触发立即发送' : '已批准该步骤',
      onDone: markDecided(card, [stepKey]),
      onRetry: (openBoard) =>
        retryApproval(openBoard, card, [stepOf(card, stepKey)], ({ edits, immediateStepKeys }) =>
          approveStep(openBoard)(card, stepKey, {
            resume,
            edit: edits[stepKey],
            // For a paused company, the dialog had its own tick.
            sendImmediately: resume ? sendImmediately : immediateStepKeys.includes(stepKey),
          }),
        ),
      fallback: '批准失败',
      mailboxAgentId: card.agent_id,
      prerequisite:
        card.kind === 'plan'
          ? {
              reason: 'awaiting_confirmation',
              label: '确认计划',
              run: (openBoard) =>
                approveCard(openBoard)(card, {
                  edits: {},
                  immediateStepKeys: [],
                  sendImmediately: false,
                  resume,
                }),
            }
          : undefined,
    });
  };

/** Actions on one company. Each resolves to whether it succeeded. */
export const createMemberActions = (board: Board) => ({
  approveCard: approveCard(board),
  approveStep: approveStep(board),
  cancelStep: (card: OutreachPlanCard, stepKey: string) =>
    runAction(board, {
      key: busyKey.cancelStep(card, stepKey),
      call: () => cancelPlanApprovalStep(card, stepKey),
      successText: '已取消该步骤',
      onDone: markDecided(card, [stepKey]),
      fallback: '取消失败',
    }),
  sendStep: (card: OutreachPlanCard, stepKey: string) =>
    runAction(board, {
      key: busyKey.sendStep(card, stepKey),
      call: () => sendPlanApprovalStepNow(card, stepKey),
      successText: ({ executed, alreadyDone }) =>
        alreadyDone ? '该邮件已完成发送' : executed ? '邮件已立即发出' : '已进入立即发送队列',
      fallback: '立即发送失败',
      mailboxAgentId: card.agent_id,
    }),
  sendCard: (card: OutreachPlanCard) =>
    runAction(board, {
      key: busyKey.sendCard(card),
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
      key: busyKey.resumeCard(card),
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
      key: busyKey.member(agentId, companyId, isPaused ? 'resume' : 'pause'),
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

/**
 * Deselects the company, since the next batch would include it again, and reloads the prospects' lists, where the
 * user looks for it next. The dialog with the user's input stays open until the action has succeeded.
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
    key: busyKey.member(agentId, member.company_basic_id, action),
    ...rest,
    onDone: ({ store }) => {
      store.setState(({ selected }) => ({
        dialog: null,
        selected: withoutKeys(selected, [memberSelectionKey(member, agentId)]),
      }));
      emitCrossPlatformEvent('customer:refreshCompanies');
    },
  });
}
