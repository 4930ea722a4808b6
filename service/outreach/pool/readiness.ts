import type { AgentRecord } from '../../agents/records';
import { HttpError, type World } from '../../core';
import { canAfford, shortageText } from '../../credit/ledger';
import { canSend } from '../mailboxes';
import type { PoolMember } from '../records';
import { MAIL_POINTS } from './sending';

/** Reasons for refusing an action, by the code that the client knows. */
const REASONS = {
  awaiting_confirmation: { code: 62054, text: '请先确认计划后再批准文案', retryable: true },
  mission_ended: { code: 62055, text: '任务已结束，请联系运营重启任务', retryable: false },
  insufficient_points: { code: 62056, text: '小鱼干不足，请充值', retryable: false },
  paused_agent: { code: 62058, text: '助手已暂停工作，请先开启助手工作', retryable: false },
  paused_company: { code: 62058, text: '该公司触达已暂停，请先恢复后再批准', retryable: false },
  paused_mailbox: { code: 62058, text: '尚未绑定可用发信邮箱，请先绑定发信邮箱', retryable: false },
  waiting_pool_fill: { code: 62058, text: '这家公司还在等待确认入池', retryable: false },
} as const;
type Reason = keyof typeof REASONS;

export class NotReadyError extends HttpError {
  constructor(
    readonly reason: Reason,
    text: string = REASONS[reason].text,
  ) {
    const { code, retryable } = REASONS[reason];
    super(409, text, code, { error: reason, reason, retryable });
  }
}

/** Throws the first reason why no mail to this company can be sent now. */
export function assertReady(world: World, agent: AgentRecord, member: PoolMember): void {
  if (member.left) throw new NotReadyError('mission_ended');
  if (!member.started_at) throw new NotReadyError('waiting_pool_fill');
  if (member.plan?.kind === 'plan') throw new NotReadyError('awaiting_confirmation');
  if (!agent.schedule_enabled) throw new NotReadyError('paused_agent');
  if (member.paused_at) throw new NotReadyError('paused_company');
  if (!canSend(world, agent)) throw new NotReadyError('paused_mailbox');
  if (!canAfford(world, agent.user_id, MAIL_POINTS))
    throw new NotReadyError('insufficient_points', shortageText(world, agent.user_id));
}
