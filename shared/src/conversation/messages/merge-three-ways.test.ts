import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { ChatMessage } from '../types';
import { mergeServerDataWithMemory } from './merge-three-ways';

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
  before?: ChatMessage[];
  now: ChatMessage[];
  server: ChatMessage[];
  running?: string;
  texts: string[];
}
test.each<[string, Case]>([
  ['adds new messages', { now: [question], server: [question, reply], texts: ['问', '答'] }],
  ['removes messages deleted elsewhere', { now: [question, reply], server: [question], texts: ['问'] }],
  [
    'does not restore messages deleted during the request',
    { before: [question, reply], now: [question], server: [question, reply], texts: ['问'] },
  ],
  [
    'keeps messages that arrived during the request, in their place',
    {
      before: [question],
      now: [question, reply, user(3, '再问')],
      server: [question, user(3, '再问')],
      texts: ['问', '答', '再问'],
    },
  ],
  [
    'uses the stored text of a finished answer, even if the local one is longer',
    { now: [answer(2, '答答')], server: [answer(2, '答')], texts: ['答'] },
  ],
  [
    'keeps the longer text while the service is still writing its copy',
    { now: [answer(2, '答案')], server: [answer(2, '答', { thinking: true })], texts: ['答案'] },
  ],
  [
    'keeps the streamed text, even if the service has more',
    { now: [answer('2', '答')], server: [answer(2, '答案是')], running: '2', texts: ['答'] },
  ],
  [
    'keeps an unsent message in its place',
    { now: [question, unsent, reply], server: [question, reply], texts: ['问', '继续', '答'] },
  ],
  [
    'recognises an unsent message that was stored after all',
    {
      now: [question, reply, unsent],
      server: [question, reply, user(3, '继续')],
      texts: ['问', '答', '继续'],
    },
  ],
  [
    'recognises an unsent message whose answer has already arrived',
    {
      now: [question, reply, unsent],
      server: [question, user(3, '继续'), reply],
      texts: ['问', '继续', '答'],
    },
  ],
  [
    'distinguishes an unsent message from the same question about another company',
    {
      now: [question, reply, { ...unsent, quotes: about(7) }],
      server: [question, reply, user(3, '继续', { quotes: about(8) })],
      texts: ['问', '答', '继续', '继续'],
    },
  ],
  [
    'distinguishes an unsent message from an old one with the same text',
    {
      now: [unsent],
      server: [user(1, '继续', { created_at: '2025-12-31T10:00:00Z' }), reply],
      texts: ['继续', '答', '继续'],
    },
  ],
  [
    'compares times, which the service sends in UTC without a time zone',
    {
      now: [unsent],
      server: [user(1, '继续', { created_at: '2026-01-01T10:00:01.123456' }), reply],
      texts: ['继续', '答'],
    },
  ],
])('%s', (_, { before, now, server, running, texts }) => {
  const merged = mergeServerDataWithMemory({
    before: before ?? now,
    now,
    server,
    isRunning: (id) => id === running,
  });
  expect(merged.map(({ message }) => message)).toEqual(texts);
});

test('keeps fields changed during the read, and the identity of unchanged messages', () => {
  const held = answer(2, '答', { files: [], status: '', report_preview_markdown: '', feedback_type: null });
  const liked = { ...held, feedback_type: 'LIKE' as const };
  const server = [question, answer(2, '答', { feedback_type: null, total_points: '5' })];
  const read = (now: ChatMessage[]) =>
    mergeServerDataWithMemory({ before: [question, held], server, now, isRunning: () => false });
  expect(read([question, liked])[1]).toMatchObject({ feedback_type: 'LIKE', total_points: '5' });

  const settled = read([question, held]);
  expect(read(settled)[1]).toBe(settled[1]);
  // Also at the first refresh, when optional fields are still missing.
  expect(read(server)[1]).toBe(server[1]);
});

test('keeps fields from the stream that the stored copy lacks', () => {
  const streamed = { intent: ['acquisition'], kb_used: true, total_points: '3', points_details: [] };
  const before = [answer(2, '答', streamed)];
  const merge = (sent: Partial<ChatMessage>) =>
    mergeServerDataWithMemory({
      before,
      server: [answer(2, '答案', sent)],
      now: before,
      isRunning: () => false,
    });
  expect(merge({ total_points: null as never })).toMatchObject([streamed]);
  expect(merge({ total_points: '5' })).toMatchObject([{ ...streamed, total_points: '5' }]);
});

test('does not use parts of a report that is still to be streamed', () => {
  const held = answer(2, '答');
  const server = [answer(2, '答', { report_preview_markdown: '# 报' })];
  const merged = mergeServerDataWithMemory({ before: [held], now: [held], server, isRunning: () => true });
  expect(merged).toEqual([held]);
});
