import { expect, test, vi } from 'vitest';
import { ChatSession } from '@/conversation/chat-session';
import { whenAccepted } from '@/conversation/when-accepted';
import { createChatStore } from '@/conversation/create-chat-store';
import type { ChatMessage } from '@/conversation/types';
import { chooseTargets } from './targets';

const named = (...names: string[]) => names.map((name, index) => ({ id: index + 1, name }));

test.each([
  [
    'companies named in the text',
    named('Alba', 'Brix', 'Corvo', 'Dune', 'Elm'),
    '先联系 CORVO，再看 Brix。',
    [2, 3],
  ],
  ['at most three companies', named('Alba', 'Brix', 'Corvo', 'Dune'), 'Alba Brix Corvo Dune', [1, 2, 3]],
  ['the first two if the text names none', named('Alba', 'Brix', 'Corvo'), '名单见右侧。', [1, 2]],
  ['no short name found inside another word', named('Alba', 'Brix', 'Co'), 'Corvo Co', [1, 2]],
  ['the only company', named('Co'), '', [1]],
])('continues with %s', (_, companies, text, ids) =>
  expect(chooseTargets(companies, text).map(({ id }) => id)).toEqual(ids),
);

test.each<[string, Partial<ChatMessage>, number]>([
  ['accepted', { id: 51, waiting: false }, 1],
  ['refused', { waiting: false, failed: true }, 0],
])('notifies %3$i times when the question is %s', (_, outcome, times) => {
  const chat = createChatStore(new ChatSession()).getState();
  const ask = '请帮我挖掘联系人';
  const question: ChatMessage = { id: '17000', type: 'USER', message: ask, waiting: true };
  const accepted = vi.fn<() => void>();
  chat.setMessages(1, [{ id: 3, type: 'USER', message: ask }]);
  whenAccepted(chat, 1, ask, accepted);
  chat.setMessages(1, (messages) => [...messages, question]);
  expect(accepted).not.toHaveBeenCalled();
  chat.setMessages(1, ([earlier]) => [earlier!, { ...question, ...outcome }]);
  chat.setMessages(1, (messages) => [...messages, { id: 52, type: 'SYSTEM', message: '好的' }]);
  expect(accepted).toHaveBeenCalledTimes(times);
});
