import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { ChatMessage } from '../types';
import { isRunning } from './find-message';
import { mergeServerDataWithMemory } from './merge-three-ways';
import { findStoredCopies } from './unsent-messages';

beforeAll(() => void vi.stubEnv('TZ', 'Asia/Shanghai'));
afterAll(() => void vi.unstubAllEnvs());

const user = (id: number | string, message: string, more: Partial<ChatMessage> = {}): ChatMessage => ({
  id,
  type: 'USER',
  message,
  ...more,
});
const answer = (id: number | string, message: string, more: Partial<ChatMessage> = {}): ChatMessage => ({
  ...user(id, message, more),
  type: 'SYSTEM',
});
const [question, reply] = [user(1, '问'), answer(2, '答')];
const unsent = user('1700000000000', '继续', { failed: true, created_at: '2026-01-01T10:00:00Z' });
const about = (id: number) => [{ type: 'company_basic' as const, id, display_name: '' }];

interface Case {
  atRequest?: ChatMessage[];
  current: ChatMessage[];
  incomingMessages: ChatMessage[];
  running?: string;
  texts: string[];
}
test.each<[string, Case]>([
  ['adds new messages', { current: [question], incomingMessages: [question, reply], texts: ['问', '答'] }],
  [
    'removes messages deleted elsewhere',
    { current: [question, reply], incomingMessages: [question], texts: ['问'] },
  ],
  [
    'does not restore messages deleted during the request',
    { atRequest: [question, reply], current: [question], incomingMessages: [question, reply], texts: ['问'] },
  ],
  [
    'keeps messages that arrived during the request, in their place',
    {
      atRequest: [question],
      current: [question, reply, user(3, '再问')],
      incomingMessages: [question, user(3, '再问')],
      texts: ['问', '答', '再问'],
    },
  ],
  [
    'uses the stored text of a finished answer, even if the local one is longer',
    { current: [answer(2, '答答')], incomingMessages: [answer(2, '答')], texts: ['答'] },
  ],
  [
    'keeps the longer text while the service is still writing its copy',
    {
      current: [answer(2, '答案')],
      incomingMessages: [answer(2, '答', { thinking: true })],
      texts: ['答案'],
    },
  ],
  [
    'keeps the streamed text, even if the service has more',
    { current: [answer('2', '答')], incomingMessages: [answer(2, '答案是')], running: '2', texts: ['答'] },
  ],
  [
    'keeps an unsent message in its place',
    { current: [question, unsent, reply], incomingMessages: [question, reply], texts: ['问', '继续', '答'] },
  ],
  [
    'recognises an unsent message that was stored after all',
    {
      current: [question, reply, unsent],
      incomingMessages: [question, reply, user(3, '继续')],
      texts: ['问', '答', '继续'],
    },
  ],
  [
    'recognises an unsent message whose answer has already arrived',
    {
      current: [question, reply, unsent],
      incomingMessages: [question, user(3, '继续'), reply],
      texts: ['问', '继续', '答'],
    },
  ],
  [
    'distinguishes an unsent message from the same question about another company',
    {
      current: [question, reply, { ...unsent, quotes: about(7) }],
      incomingMessages: [question, reply, user(3, '继续', { quotes: about(8) })],
      texts: ['问', '答', '继续', '继续'],
    },
  ],
  [
    'distinguishes an unsent message from an old one with the same text',
    {
      current: [unsent],
      incomingMessages: [user(1, '继续', { created_at: '2025-12-31T10:00:00Z' }), reply],
      texts: ['继续', '答', '继续'],
    },
  ],
  [
    'compares times, which the service sends in UTC without a time zone',
    {
      current: [unsent],
      incomingMessages: [user(1, '继续', { created_at: '2026-01-01T10:00:01.123456' }), reply],
      texts: ['继续', '答'],
    },
  ],
])('%s', (_, { atRequest, current, incomingMessages, running, texts }) => {
  const merged = mergeServerDataWithMemory({
    atRequest: atRequest ?? current,
    current,
    incomingMessages,
    keepsLocalText: (id) => id === running,
  });
  expect(merged.map(({ message }) => message)).toEqual(texts);
});

test('of two unsent messages with the same text, the one with the stored companies has arrived', () => {
  const withCompany = { ...unsent, id: '1700000000001', quotes: about(7) };
  const stored = user(3, '继续', { quotes: about(7) });
  const copies = findStoredCopies([question, reply, unsent, withCompany], [question, reply, stored]);
  expect([...copies]).toEqual([[withCompany, stored]]);
});

test('keeps fields changed during the read, and the identity of unchanged messages', () => {
  const held = answer(2, '答', { files: [], status: '', report_preview_markdown: '', feedback_type: null });
  const liked = { ...held, feedback_type: 'LIKE' as const };
  const incomingMessages = [question, answer(2, '答', { feedback_type: null, total_points: '5' })];
  const read = (current: ChatMessage[]) =>
    mergeServerDataWithMemory({
      atRequest: [question, held],
      incomingMessages,
      current,
      keepsLocalText: () => false,
    });
  expect(read([question, liked])[1]).toMatchObject({ feedback_type: 'LIKE', total_points: '5' });

  const settled = read([question, held]);
  expect(read(settled)[1]).toBe(settled[1]);
  // Also at the first refresh, when optional fields are still missing.
  expect(read(incomingMessages)[1]).toBe(incomingMessages[1]);
});

test('keeps fields from the stream that the stored copy lacks', () => {
  const streamed = { intent: ['acquisition'], kb_used: true, total_points: '3', points_details: [] };
  const atRequest = [answer(2, '答', streamed)];
  const merge = (sent: Partial<ChatMessage>) =>
    mergeServerDataWithMemory({
      atRequest,
      incomingMessages: [answer(2, '答案', sent)],
      current: atRequest,
      keepsLocalText: () => false,
    });
  expect(merge({ total_points: null as never })).toMatchObject([streamed]);
  expect(merge({ total_points: '5' })).toMatchObject([{ ...streamed, total_points: '5' }]);
});

test('an answer that was running on the device is finished if the stored copy does not say that it is running', () => {
  const held = answer(2, '答', { thinking: true, isGenerating: true });
  const merged = mergeServerDataWithMemory({
    atRequest: [held],
    current: [held],
    incomingMessages: [answer(2, '答案')],
    keepsLocalText: () => false,
  });
  expect(merged.some(isRunning)).toBe(false);
});

test('does not use parts of a report that is still to be streamed', () => {
  const held = answer(2, '答');
  const incomingMessages = [answer(2, '答', { report_preview_markdown: '# 报' })];
  const merged = mergeServerDataWithMemory({
    atRequest: [held],
    current: [held],
    incomingMessages,
    keepsLocalText: () => true,
  });
  expect(merged).toEqual([held]);
});
