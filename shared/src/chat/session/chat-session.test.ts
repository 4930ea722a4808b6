import { expect, test, vi } from 'vitest';
import type { ChatMessage } from '../types';
import { ChatSession } from './chat-session';
import { PlayedService, playService } from './testing/played-service';

const ACCOUNT = { accessToken: 'token', userId: 'u1' };
const CHAT = 5;
const ANSWER = 102;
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

const SCRIPT = [
  { type: 'query_message', v: { id: 101, chat_id: CHAT, type: 'USER', message: '找客户' } },
  {
    type: 'response_message',
    v: { id: ANSWER, chat_id: CHAT, type: 'SYSTEM', message: '', status: '', thinking: true },
  },
  ...['理解', '需求\n---\n', '检索\n---\n'].map((v) => ({ type: 'i', mid: ANSWER, v })),
  ...PIECES.map((v) => ({ type: 'f', mid: ANSWER, v })),
  { done: true, mid: ANSWER, intent: ['acquisition'] },
];

/** The service's own account of what it has said, independent of the client's rules. */
function record(messages: ChatMessage[], frames: Record<string, unknown>[]): ChatMessage[] {
  const list = [...messages];
  for (const { type, v, done } of frames) {
    if (type === 'query_message' || type === 'response_message') list.push({ ...(v as ChatMessage) });
    const answer = list.at(-1);
    if (type === 'f' && answer) answer.message += v as string;
    if (type === 'i' && answer) answer.status += v as string;
    if (done && answer) answer.thinking = false;
  }
  return list;
}

const played = playService(() => {
  const service = new PlayedService(record);
  service.script = SCRIPT;
  return service;
});

const WAITING = '1700000000000';
function send(session: ChatSession): void {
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
  void session.streams.start({ ...ACCOUNT, chatId: CHAT, message: '找客户', waitingMessageId: WAITING });
}
function open(): ChatSession {
  const session = new ChatSession();
  session.setAccount(ACCOUNT);
  return session;
}
const texts = (messages: ChatMessage[]) =>
  messages.map(({ id, message, status }) => [id, message, status || '']);

test('a send becomes the stored question and its answer, shown as it arrives', async () => {
  const session = open();
  send(session);
  await vi.advanceTimersByTimeAsync(220);
  expect(session.messages.find(CHAT, ANSWER)?.message).toContain('1000');
  expect(session.states.get(CHAT)).toMatchObject({ isGenerating: true, currentMid: ANSWER });
  await vi.advanceTimersByTimeAsync(2000);
  expect(texts(session.messages.read(CHAT))).toEqual(texts(played.service.messages));
  expect(session.states.isBusy(CHAT)).toBe(false);
});
