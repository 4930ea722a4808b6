import type { InterruptResumeValue } from '@/conversation/types';
import { agentOfChat } from '../../agents/runs';
import { recordRun } from '../../agents/start-run';
import { findOr404, HttpError, type Call } from '../../core';
import { storeDetails, tradeOf } from '../../trade/trade';
import { messagesOf } from '../message-store';
import type { ChatRecord, Turn } from '../records';
import { continueScript } from '../work/answer-text';
import { knownDetails, readDetails } from '../work/details';
import { checkCanPay } from './check-can-pay';
import { answersIn, enteredIn, storeAnswer } from './interrupts';
import { planScript } from './plan-script';
import { Reply } from './reply';
import { scriptInput } from './script-input';
import { applyDueFrames, beginTurn, runningTurn, stopTurn } from './turns';

/** Continues a message whose question the user has answered. */
export function resumeAnswer(call: Call, chat: ChatRecord): Turn {
  const { world, body, me } = call;
  const answer = body['resume_value'] as InterruptResumeValue;
  const history = messagesOf(world, chat.id);
  const message = findOr404(history, body['message_id'], '消息不存在或已被删除');
  const interrupt = message.interrupts?.find(
    (other) =>
      other &&
      !other.resume_value?.type &&
      (!answer.approval_id || String(other.approval_id) === String(answer.approval_id)),
  );
  if (!interrupt) throw new HttpError(409, '这个问题已经回答过了');

  const previous = runningTurn(world, chat.id);
  // The question is already visible; only the closing frames of its turn are left.
  if (previous?.mid === message.id) applyDueFrames(world, previous, previous.frames.length);
  else if (previous) stopTurn(world, previous);

  const entered = answer.type === 'ask_user_batch' ? enteredIn(answer) : undefined;
  const question = history.slice(0, history.indexOf(message)).findLast(({ type }) => type === 'USER');
  const trade = tradeOf(world, chat.user_id);
  const details = entered && readDetails(entered, knownDetails(question?.message ?? '', trade));
  // Goods that only the request names replace the earlier ones once their English name is known.
  if (details && (details.english || entered['goods'] || trade.isUnknown))
    storeDetails(world, chat.user_id, details);
  const questions = message.interrupts?.map((one) =>
    one === interrupt ? { ...interrupt, resume_value: answer } : one,
  );
  const input = scriptInput(world, chat, question, answersIn(questions ?? []));
  const selectedOption = interrupt.options?.find(({ value }) => String(value) === String(answer.value));
  const isFree = interrupt.approval_scope === 'paid_tools_batch' && input.freeChecks > 0;
  // Checked before the answer is stored, so that the user can answer again after recharging.
  if (selectedOption?.credit && !isFree) checkCanPay(world, me, selectedOption.credit);

  const script = planScript(world, chat) ?? continueScript(interrupt.approval_scope);
  const { thinking_seconds } = interrupt;
  const reply = new Reply(message.id, chat.id, world.time(), thinking_seconds, message.interrupts?.length);
  const stored = storeAnswer(message, interrupt, answer, world.time());
  const more = { interrupt, answer, texts: stored, ...(entered && { entered }) };
  const turn = beginTurn(world, chat.id, message.id, reply.end(script(reply, { ...input, ...more })));
  const agent = selectedOption?.credit && answer.value === 'buyers' ? agentOfChat(world, chat) : undefined;
  if (agent) recordRun(world, agent, turn, input.text);
  return turn;
}
