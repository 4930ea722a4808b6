import { beforeEachRequest, defineData, eventStream, HttpError, routes } from '../../core';
import type { Call, Frame } from '../../core';
import type { ChatRecord, StoredMessage, Turn } from '../records';
import { agentOfChat } from '../../agents/runs';
import { startRun } from '../../agents/start-run';
import { newGoods } from '../../trade/goods';
import type { Trade } from '../../trade/trade';
import { answerText } from '../work/answer-text';
import { findBuyers } from '../work/find-buyers';
import type { AnswerScript } from '../work/script';
import { chatOf } from '../chat-of';
import { messagesOf } from '../message-store';
import { checkCanPay } from './check-can-pay';
import { planScript } from './plan-script';
import { resumeAnswer } from './resume';
import { startAnswer } from './start';
import { eventId, follow, updateTurns, runningTurn, stopTurn } from './turns';

beforeEachRequest(updateTurns);

function answerQuestion(call: Call, chat: ChatRecord, text: string): Turn {
  const { files, quotes } = call.body as Pick<StoredMessage, 'files' | 'quotes'>;
  const sent = {
    ...(files ? { files } : {}),
    ...(quotes ? { quotes } : {}),
    ...(messagesOf(call.world, chat.id).length ? {} : { title: titleOf(text) }),
  };
  const revision = planScript(call.world, chat);
  if (revision) return startAnswer(call.world, chat, text, revision, sent);
  const isRun = Boolean(call.text('execution_source'));
  const agent = isRun ? agentOfChat(call.world, chat) : undefined;
  if (!agent) return startAnswer(call.world, chat, text, isRun ? findBuyers : answerText, sent);
  const choice = call.text('contacts_choice');
  return startRun(call.world, agent, chat, text, {
    ...sent,
    ...(choice ? { findsContacts: choice !== 'self' } : {}),
  });
}

/** Takes the first words of the question, up to the end of its sentence, as the chat's title. */
const titleOf = (text: string) => (/^[^。！？!?\n]{1,20}/.exec(text)?.[0] ?? text.slice(0, 20)) || '新对话';

/** Number of frames of this answer that the client has received. */
function receivedFrames(call: Call, turn: Turn): number {
  const [id, count] = (call.query.get('lastEventId') ?? '').split('-').map(Number);
  return id === turn.id && count ? Math.min(count, turn.frames.length) : 0;
}

const stream = (call: Call, turn: Turn, from = 0) =>
  eventStream(call, ({ signal }) => follow(call.world, turn, from, signal));

const noActiveStream: Frame[] = [
  { data: { done: true, reason: 'no_active_stream', stream_active: false } },
  { data: { close: true } },
];

function resume(call: Call, chat: ChatRecord): Response {
  const turn = runningTurn(call.world, chat.id);
  return turn ? stream(call, turn, receivedFrames(call, turn)) : eventStream(call, () => noActiveStream);
}

function snapshot(message: StoredMessage, turn: Turn) {
  return {
    assistant_message_id: message.id,
    message: message.message,
    status: message.status,
    report_preview_markdown: message.report_preview_markdown ?? '',
    tool_text: message.tool_text ?? '',
    report_key: message.report_key ?? '',
    report_name: message.report_name ?? '',
    report_generating: message.report_generating ?? false,
    report_anchor_index: message.message.length,
    interrupts: message.interrupts ?? [],
    last_event_id: eventId(turn),
  };
}

function startTurn(call: Call, chat: ChatRecord): Turn {
  if (call.body['resume_value']) return resumeAnswer(call, chat);
  checkCanPay(call.world, call.me);
  return answerQuestion(call, chat, call.text('message'));
}

const DEMO_QUESTION =
  '帮我挖掘潜在客户，行业和地区信息如下： 北美或欧洲地区的无线耳机进口商，需要有中国进口记录';
/** Ids of the demonstration answers; each deployment's client has its own. */
const DEMO_IDS = new Set([882, 1206, 13_708]);
const freeSearch: AnswerScript = (reply, input) => {
  const trade: Trade = { ...input.trade, goods: [newGoods('无线耳机', 'wireless earphones')] };
  return findBuyers(reply, { ...input, trade, points: Infinity });
};
/** Starts the demonstration for new users, free of charge. */
function startDemo(call: Call, chat: ChatRecord): Turn {
  if (!DEMO_IDS.has(Number(call.body['replayMessageId']))) throw new HttpError(404, '演示内容不存在');
  const turn = startAnswer(call.world, chat, DEMO_QUESTION, freeSearch, { title: '无线耳机进口商' });
  turn.frames = turn.frames.filter(({ data }) => data.type !== 'credit');
  return turn;
}

/** Turn ids by chat and `client_token`, so that a resent message is not answered twice. */
const turnsByToken = defineData('chat-answered-tokens', (): Record<string, number> => ({}));

function answerOnce(call: Call, chat: ChatRecord, start: (call: Call, chat: ChatRecord) => Turn): Response {
  const token = call.query.get('client_token');
  const turnIds = call.world.get(turnsByToken);
  const key = `${chat.id} ${token}`;
  const turnId = token && turnIds[key];
  if (turnId) {
    const turn = runningTurn(call.world, chat.id);
    return turn?.id === turnId ? stream(call, turn) : eventStream(call, () => noActiveStream);
  }
  const turn = start(call, chat);
  if (token) turnIds[key] = turn.id;
  return stream(call, turn);
}

export default routes((on) => {
  on.post('/chats/:id/messages', (call) => {
    const chat = chatOf(call);
    return call.query.get('check') === 'true' ? resume(call, chat) : answerOnce(call, chat, startTurn);
  });
  on.post('/chats/:id/replay', (call) => {
    const chat = chatOf(call);
    return call.query.has('lastEventId') ? resume(call, chat) : answerOnce(call, chat, startDemo);
  });
  on.post('/chats/:id/stop', (call) => {
    const turn = runningTurn(call.world, chatOf(call).id);
    if (turn) stopTurn(call.world, turn);
    return { data: { stopped: Boolean(turn) } };
  });
  on.get('/chats/:id/stream-status', (call) => {
    const turn = runningTurn(call.world, chatOf(call).id);
    const message = turn && messagesOf(call.world, turn.chat_id).find(({ id }) => id === turn.mid);
    if (!message) {
      return {
        data: { active: false, active_message_id: null, last_event_id: null, partial_snapshot: null },
      };
    }
    return {
      data: {
        active: true,
        active_message_id: message.id,
        last_event_id: eventId(turn),
        partial_snapshot: snapshot(message, turn),
      },
    };
  });
});
