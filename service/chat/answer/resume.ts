import type { InterruptResumeValue } from '@/conversation/types';
import { agentOfChat } from '../../agents/runs';
import { recordRun } from '../../agents/start-run';
import { findOr404, HttpError, type Call } from '../../core';
import type { ChatRecord, Turn } from '../records';
import {
  readEnglishQuestion,
  signedIn,
  storeEnglishName,
  storeTranslations,
} from '../../trade/english-names';
import { continueScript } from '../scripts/choose';
import { messagesOf } from '../message-store';
import { scriptInput } from './script-input';
import { readFormOfMail } from '../scripts/ready-mail';
import { chooseInWords, enteredIn, needsButton, storeAnswer } from './interrupts';
import { checkCanPay } from './check-can-pay';
import { planScript } from './plan-script';
import { Reply } from './reply';
import { startAnswer } from './start';
import { beginTurn, applyDueFrames, runningTurn, stopTurn } from './turns';

/** Answers the open question of the last message with a text that only accepts or declines: "好的". */
export function answerInWords(call: Call, chat: ChatRecord, text: string): Turn | undefined {
  const message = messagesOf(call.world, chat.id).at(-1);
  const open = message?.interrupts?.find((one) => one && !one.resume_value?.type);
  const resume_value =
    open && chooseInWords(open, { type: 'text_input', value: text } as InterruptResumeValue);
  if (!open || !resume_value || (resume_value.type !== 'selection' && !needsButton(open, resume_value)))
    return undefined;
  return resumeAnswer(call, chat, { message_id: message?.id, resume_value }, text);
}

/** Continues a message whose question the user has answered. A `text` that he has sent gets an answer of its own. */
export function resumeAnswer(call: Call, chat: ChatRecord, body = call.body, text?: string): Turn {
  const { world } = call;
  const given = body['resume_value'] as InterruptResumeValue;
  const history = messagesOf(world, chat.id);
  const message = findOr404(history, body['message_id'], '消息不存在或已被删除');
  const interrupt = message.interrupts?.find(
    (other) =>
      other &&
      !other.resume_value?.type &&
      (!given.approval_id || String(other.approval_id) === String(given.approval_id)),
  );
  if (!interrupt) throw new HttpError(409, '这个问题已经回答过了');
  const answer = chooseInWords(interrupt, given);
  const askedAgain = needsButton(interrupt, answer) ? { ...interrupt } : undefined;

  const previous = runningTurn(world, chat.id);
  // The question is already visible; only the closing frames of its turn are left.
  if (previous?.mid === message.id) applyDueFrames(world, previous, previous.frames.length);
  else if (previous) stopTurn(world, previous);

  const question = history.slice(0, history.indexOf(message)).findLast(({ type }) => type === 'USER');
  const named = readEnglishQuestion(interrupt.approval_id);
  const isForm = named ?? readFormOfMail(interrupt.approval_id);
  if (named?.name) storeEnglishName(world, chat.user_id, named.name, String(answer.value));
  // An open offer takes what the user types: "署名用 Lily Chen".
  else storeTranslations(world, chat.user_id, isForm ? enteredIn(answer) : signedIn(String(answer.value)));
  const answered = { ...interrupt, resume_value: answer };
  const input = scriptInput(world, chat, question, {
    ...message,
    interrupts: (message.interrupts ?? []).map((one) => (one === interrupt ? answered : one)),
  });
  const selectedOption = interrupt.options?.find(({ value }) => String(value) === String(answer.value));
  const isFree = interrupt.approval_scope === 'paid_tools_batch' && input.freeChecks > 0;
  // Checked before the answer is stored, so that the user can answer again after recharging.
  if (selectedOption?.credit && !isFree) checkCanPay(world, call.me, selectedOption.credit);

  const texts = storeAnswer(message, interrupt, answer, world.time());
  const script = planScript(world, chat) ?? continueScript(interrupt);
  const continueIn = (reply: Reply) => {
    if (!askedAgain) return script(reply, { ...input, interrupt, answer, texts });
    reply.step('理解需求', ['会消耗小鱼干，请按写着价格的按钮开始']).ask(askedAgain);
    return {};
  };
  const reply = new Reply(message.id, chat.id, world.time(), interrupt.thinking_seconds);
  if (text) Object.assign(message, { thinking: false, isGenerating: false });
  const turn = text
    ? startAnswer(world, chat, text, continueIn)
    : beginTurn(world, chat.id, message.id, reply.end(continueIn(reply)));
  const agent = answer.value === 'buyers' ? agentOfChat(world, chat) : undefined;
  if (agent) recordRun(world, agent, turn, input.text);
  return turn;
}
