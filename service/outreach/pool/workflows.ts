import { findOr404, firstOr404, HttpError, recordOrEmpty, routes, type Call } from '../../core';
import { agentOf } from '../../agents/visible';
import { mails, sendMail } from '../mails/mails';
import type { PoolMember, StoredStep } from '../records';
import { approveStep, sendNow } from './actions';
import { members } from './members';
import { assertReady, NotReadyError } from './readiness';
import { isOpen } from './status';

/** The outreach to one company, which the client calls a mission or workflow. */
function missionOf(call: Call) {
  const id = Number(call.params['workflow']?.replace('mission-', ''));
  const member = findOr404(call.world.get(members), id, '任务不存在');
  return { member, agent: agentOf(call, member.agent_id) };
}
function stepOf(call: Call) {
  const mission = missionOf(call);
  const isNamed = ({ step_key }: StoredStep) => step_key === call.params['step'];
  return { ...mission, step: firstOr404(mission.member.plan?.steps ?? [], isNamed, '步骤不存在') };
}

/** Applies the user's edits to a planned mail. */
function edit(call: Call, step: StoredStep): void {
  const { subject, body } = recordOrEmpty(call.body['edited_params']);
  if (typeof subject === 'string' && subject.trim()) step.subject = subject.trim();
  if (typeof body === 'string' && body.trim()) step.full_text = body;
}

const activePlan = (member: PoolMember) => {
  if (member.left || !member.plan) throw new NotReadyError('mission_ended');
  return member.plan;
};

export default routes((on) => {
  on.post('/mission/workflows/:workflow/confirm-plan', (call) => {
    activePlan(missionOf(call).member).kind = 'step';
    return { ok: true };
  });
  on.post('/mission/workflows/:workflow/confirm-complete', (call) => {
    const { member } = missionOf(call);
    const plan = activePlan(member);
    plan.kind = 'step';
    for (const step of plan.steps) if (isOpen(step)) step.status = 'CANCELLED';
    member.is_concluded = true;
    return { ok: true };
  });
  on.post('/mission/workflows/:workflow/steps/:step/approve', (call) => {
    const { member, agent, step } = stepOf(call);
    approveStep(call.world, agent, member, step, {
      resume: call.flag('resume_if_paused'),
      now: call.flag('send_immediately'),
    });
    // A mail that has already been sent cannot be edited.
    if (isOpen(step)) edit(call, step);
    return { ok: true, step_key: step.step_key };
  });
  on.post('/mission/workflows/:workflow/steps/:step/reject', (call) => {
    activePlan(missionOf(call).member);
    const { step } = stepOf(call);
    if (isOpen(step)) step.status = 'CANCELLED';
    return { ok: true, step_key: step.step_key };
  });
  on.post('/mission/workflows/:workflow/steps/:step/send-now', (call) => {
    const { member, agent, step } = stepOf(call);
    if (step.status === 'COMPLETED') return { executed: true, already_done: true };
    if (call.flag('resume_if_paused')) member.paused_at = null;
    if (step.status === 'AWAITING_APPROVAL') approveStep(call.world, agent, member, step);
    sendNow(call.world, agent, member, [step.step_key]);
    return { executed: Boolean(step.executed_at), already_done: false };
  });
  on.post('/mission/workflows/:workflow/send-now', (call) => {
    const { member, agent } = missionOf(call);
    if (call.flag('resume_if_paused')) member.paused_at = null;
    const keys = call.list('step_keys').map(String);
    const sent = sendNow(call.world, agent, member, keys.length ? keys : undefined);
    return {
      workflow_id: call.params['workflow'],
      step_keys: sent.map(({ step_key }) => step_key),
      promoted_count: sent.length,
      executed: sent.some(({ executed_at }) => executed_at),
    };
  });
  on.post('/mission/workflows/:workflow/steps/:step/retry', (call) => {
    const { member, agent, step } = stepOf(call);
    if (step.status === 'COMPLETED') return { already_done: true, sent: true, status: 'sent' };
    if (step.status !== 'FAILED') throw new HttpError(409, '只有发送失败的邮件可以重新发送');
    assertReady(call.world, agent, member);
    if (step.fails_again) {
      step.fails_again = false;
      const message = '对方服务器仍然拒收，请稍后再试';
      const mail = call.world.get(mails).find(({ step_id }) => step_id === step.id);
      if (mail) mail.failure_reason = message;
      return { already_done: false, sent: false, status: 'failed', message };
    }
    sendMail(call.world, member, step, call.world.clock.now());
    return { already_done: false, sent: true, status: 'sent' };
  });
});
