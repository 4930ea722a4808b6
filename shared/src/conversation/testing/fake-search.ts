import { FakeService, installFakeService } from './fake-service';
import type { StreamStartOptions } from '../stream-state';
import type { ChatMessage } from '../types';
import { ChatSession } from '../chat-session';

export const ACCOUNT = { accessToken: 'token', userId: 'u1' };
export const CHAT = 5;
export const ANSWER = 102;
/** Some repeat the text before them: a client that took them for duplicates would lose words. */
const PIECES = [
  '找到 ',
  '10',
  '00',
  '000 家',
  '客户。',
  '\n\n| a | b |\n|',
  '---',
  '|',
  '---',
  '|\n',
  '哈哈',
  '哈哈',
  '。',
];

export const SCRIPT = [
  { type: 'query_message', v: { id: 101, chat_id: CHAT, type: 'USER', message: '找客户' } },
  {
    type: 'response_message',
    v: { id: ANSWER, chat_id: CHAT, type: 'SYSTEM', message: '', status: '', thinking: true },
  },
  ...['理解', '需求\n---\n', '检索\n---\n'].map((v) => ({ type: 'i', mid: ANSWER, v })),
  ...PIECES.map((v) => ({ type: 'f', mid: ANSWER, v })),
  { done: true, mid: ANSWER, intent: ['acquisition'] },
];

/** Builds the stored messages from frames, independent of the client's code. */
function applyFrames(messages: ChatMessage[], frames: Record<string, unknown>[]): ChatMessage[] {
  const list = messages.map((message) => ({ ...message }));
  for (const { type, v, done } of frames) {
    if (type === 'query_message' || type === 'response_message') list.push({ ...(v as ChatMessage) });
    const answer = list.at(-1);
    if (type === 'f' && answer) answer.message += v as string;
    if (type === 'i' && answer) answer.status += v as string;
    if (type === 'rc' && answer)
      answer.report_preview_markdown = (answer.report_preview_markdown ?? '') + (v as string);
    if (done && answer) answer.thinking = false;
  }
  return list;
}

/** Installs a service that answers every message with the same search. Call it at the top of a test file. */
export const installFakeSearch = () =>
  installFakeService(() => {
    const service = new FakeService(applyFrames);
    service.script = SCRIPT;
    return service;
  });

/** The texts of messages, for comparing them with the stored ones. */
export const texts = (messages: ChatMessage[]) =>
  messages.map(({ id, message, status }) => [id, message, status || '']);
export const FULL_ANSWER = PIECES.join('');

export const WAITING = '1700000000000';
/** Sends a message like the composer. */
export function send(
  session: ChatSession,
  onSettled?: (accepted: boolean) => void,
  options: Pick<StreamStartOptions, 'mode' | 'opensChat' | 'execution_source'> = {},
): void {
  session.messages.change(CHAT, (messages) => [
    ...messages,
    {
      id: WAITING,
      chat_id: CHAT,
      type: 'USER',
      message: '找客户',
      waiting: true,
      created_at: new Date().toISOString(),
    },
  ]);
  void session.streams.startGlobalSSEStream({
    ...ACCOUNT,
    chatId: CHAT,
    message: '找客户',
    waitingMessageId: WAITING,
    onSettled,
    ...options,
  });
}
/** Creates a session like a newly started client. */
export function open(): ChatSession {
  const session = new ChatSession();
  session.setAccount(ACCOUNT);
  return session;
}
