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
  ['takes what is new', { now: [question], server: [question, reply], texts: ['问', '答'] }],
  ['drops what was deleted elsewhere', { now: [question, reply], server: [question], texts: ['问'] }],
  [
    'keeps deleted what was deleted here meanwhile',
    { before: [question, reply], now: [question], server: [question, reply], texts: ['问'] },
  ],
  [
    'keeps what arrived meanwhile, in its place',
    {
      before: [question],
      now: [question, reply, user(3, '再问')],
      server: [question, user(3, '再问')],
      texts: ['问', '答', '再问'],
    },
  ],
  [
    'ends with the stored text of a finished answer, also when the held one is longer',
    { now: [answer(2, '答答')], server: [answer(2, '答')], texts: ['答'] },
  ],
  [
    'keeps the longer text while the service is still writing its copy',
    { now: [answer(2, '答案')], server: [answer(2, '答', { thinking: true })], texts: ['答案'] },
  ],
  [
    'keeps the text that the stream has placed, also when the service is further',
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
    'recognises one whose answer is here already',
    {
      now: [question, reply, unsent],
      server: [question, user(3, '继续'), reply],
      texts: ['问', '继续', '答'],
    },
  ],
  [
    'does not take the same question about another company for the unsent one',
    {
      now: [question, reply, { ...unsent, quotes: about(7) }],
      server: [question, reply, user(3, '继续', { quotes: about(8) })],
      texts: ['问', '答', '继续', '继续'],
    },
  ],
  [
    'does not take an old message for the unsent one that says the same',
    {
      now: [unsent],
      server: [user(1, '继续', { created_at: '2025-12-31T10:00:00Z' }), reply],
      texts: ['继续', '答', '继续'],
    },
  ],
  [
    'knows its copy by the time, which the service writes in UTC without saying so',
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

test('a change made during the read wins field by field; what says nothing new stays the same record', () => {
  const held = answer(2, '答', { files: [], status: '', report_preview_markdown: '', feedback_type: null });
  const liked = { ...held, feedback_type: 'LIKE' as const };
  const server = [question, answer(2, '答', { feedback_type: null, total_points: '5' })];
  const read = (now: ChatMessage[]) =>
    mergeServerDataWithMemory({ before: [question, held], server, now, isRunning: () => false });
  expect(read([question, liked])[1]).toMatchObject({ feedback_type: 'LIKE', total_points: '5' });

  const settled = read([question, held]);
  expect(read(settled)[1]).toBe(settled[1]);
  // Also the first time that it is read again, when a field that it never had is still missing.
  expect(read(server)[1]).toBe(server[1]);
});

test('what the stream has told about an answer stays where the stored copy is silent', () => {
  const told = { intent: ['acquisition'], kb_used: true, total_points: '3', points_details: [] };
  const before = [answer(2, '答', told)];
  const merge = (sent: Partial<ChatMessage>) =>
    mergeServerDataWithMemory({
      before,
      server: [answer(2, '答案', sent)],
      now: before,
      isRunning: () => false,
    });
  expect(merge({ total_points: null as never })).toMatchObject([told]);
  expect(merge({ total_points: '5' })).toMatchObject([{ ...told, total_points: '5' }]);
});

test('a report that the stream has still to bring is not taken over in part', () => {
  const held = answer(2, '答');
  const server = [answer(2, '答', { report_preview_markdown: '# 报' })];
  const merged = mergeServerDataWithMemory({ before: [held], now: [held], server, isRunning: () => true });
  expect(merged).toEqual([held]);
});
