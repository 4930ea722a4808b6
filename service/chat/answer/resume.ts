import type { InterruptResumeValue } from '@/conversation/types';
import { HttpError } from '../../core/responses';
import type { Call } from '../../core/call';
import { findOr404 } from '../../core/resource';
import type { ChatRecord, Turn } from '../records';
import { continueScript } from '../scripts/choose';
import { messagesOf } from '../message-store';
import { askedBy } from './asked';
import { takeAnswer } from './interrupts';
import { checkMeans } from './means';
import { Reply } from './reply';
import { beginTurn, listen, runningTurn, stopTurn } from './turns';

/** Goes on with a message whose question the user has answered. */
export function resumeAnswer(call: Call, chat: ChatRecord): Turn {
  const { world, body } = call;
  const answer = body['resume_value'] as InterruptResumeValue;
  const history = messagesOf(world, chat.id);
  const message = findOr404(history, body['message_id'], '消息不存在或已被删除');
  const open = message.interrupts?.find(
    (interrupt) =>
      interrupt &&
      !interrupt.resume_value?.type &&
      (!answer.approval_id || String(interrupt.approval_id) === String(answer.approval_id)),
  );
  if (!open) throw new HttpError(409, '这个问题已经回答过了');

  const before = runningTurn(world, chat.id);
  // Its question is on the screen, so its turn is over but for the goodbye.
  if (before?.mid === message.id) listen(world, before, before.frames.length);
  else if (before) stopTurn(world, before);

  const question = history.slice(0, history.indexOf(message)).findLast(({ type }) => type === 'USER');
  const asked = askedBy(world, chat, question);
  const chosen = open.options?.find(({ value }) => String(value) === String(answer.value));
  const isFree = open.approval_scope === 'paid_tools_batch' && asked.freeChecks > 0;
  // Refused before the answer is stored, so that it can be given again after recharging.
  if (chosen?.credit && !isFree) checkMeans(world, call.me, chosen.credit);

  const words = takeAnswer(message, open, answer, world.time());
  const reply = new Reply(message.id, chat.id, world.time(), open.thinking_seconds);
  const script = continueScript(open);
  const ending = script(reply, { ...asked, interrupt: open, answer, words });
  return beginTurn(world, chat.id, message.id, reply.end(ending));
}
