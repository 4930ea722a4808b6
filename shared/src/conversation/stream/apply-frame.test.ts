import { expect, test } from 'vitest';
import { splitTendataRecordsByRound } from '@/chat/cards/customs/rounds';
import { TENDATA_ACTION_INDEX } from '@/design/values/customs-record';
import type { ChatMessage } from '../types';
import { applyFrame } from './apply-frame';
import type { Frame, StreamEvent } from './frame';

const answer: ChatMessage = { id: 7, chat_id: 5, type: 'SYSTEM', message: '答案', status: '' };
let count = 0;
const frame = (raw: StreamEvent, more: Partial<Frame> = {}): Frame => ({
  ...raw,
  eventId: `1-${(count += 1)}`,
  chatId: 5,
  target: raw.mid ?? null,
  at: '2026-01-01T00:00:00.000Z',
  waitingMessageId: null,
  isResumed: false,
  ...more,
});
const after = (frames: StreamEvent[], message: ChatMessage = answer): ChatMessage | undefined =>
  frames.reduce((messages, raw) => applyFrame(messages, frame(raw)), [message]).at(-1);
const actionsOf = (message: ChatMessage | undefined) =>
  (message?.actions ?? []).map((text) => JSON.parse(text) as Record<string, unknown>);

test.each<[string, StreamEvent[], Partial<ChatMessage>]>([
  [
    'answer text ends the thinking',
    [
      { type: 'i', mid: 7, v: '查找' },
      { type: 't', mid: 7, v: '…' },
      { type: 'f', mid: 7, v: '是' },
    ],
    { status: '查找', message: '答案是', thinking: false, tool_text: '' },
  ],
  [
    'equal pieces of text are all appended',
    [
      { type: 'f', mid: 7, v: '10' },
      { type: 'f', mid: 7, v: '00' },
      { type: 'f', mid: 7, v: '00' },
    ],
    { message: '答案100000' },
  ],
  [
    'text after a violation is ignored',
    [
      { type: 'violation', mid: 7, v: '内容不合规' },
      { type: 'f', mid: 7, v: '是' },
      { type: 'i', mid: 7, v: '查' },
      { type: 'response_message', v: { ...answer, message: '很长很长的答案' } },
    ],
    { type: 'VIOLATION', message: '内容不合规', status: '' },
  ],
  ['a stopped answer keeps its text', [{ type: 'stopped', mid: 7 }], { type: 'CANCELLED', message: '答案' }],
  [
    'an approval that is requested twice is shown once',
    [
      { type: 'interrupt', mid: 7, v: { approval_id: 'a' } },
      { type: 'interrupt', mid: 7, v: { approval_id: 'a' } },
    ],
    { interrupts: [{ approval_id: 'a' }] },
  ],
  [
    'a repeated answer record does not shorten the text',
    [{ type: 'response_message', v: { id: 7, message: '答', status: '查', kb_used: true } }],
    { message: '答案', status: '查', kb_used: true },
  ],
  [
    'points are stored as text',
    [{ type: 'credit', v: { message_id: 7, total_points: 12 } }],
    { total_points: '12' },
  ],
  ['a frame of an unknown type changes nothing', [{ type: 'later', mid: 7, v: {} }], answer],
])('%s', (_, frames, expected) => expect(after(frames)).toMatchObject(expected));

test('adds results to an answer whose fields are all null', () => {
  const names = ['message', 'status', 'thinking', 'interrupts', 'files', 'report_key', 'intent'];
  const v = {
    id: 8,
    type: 'SYSTEM',
    actions: [null],
    ...Object.fromEntries(names.map((name) => [name, null])),
  };
  const found = after([
    { type: 'response_message', v },
    { type: 'i', mid: 8, v: '查' },
    { type: 'chat_card', mid: 8, v: { id: 9 } },
    { type: 'company_basic', mid: 8, v: { id: 3, display_name: 'Nordlux' } },
    { type: 'tendata', mid: 8, v: [] },
    { type: 'interrupt', mid: 8, v: { message: '继续吗？', options: null } },
    { type: 'f', mid: 8, v: '好' },
  ]);
  expect(found).toMatchObject({ message: '好', status: '查', interrupts: [{ message: '继续吗？' }] });
  expect(actionsOf(found).map(({ type }) => type)).toEqual(['chat_card', 'company_basic', 'tendata']);
});

test('a repeated answer record can ask the next question, but neither asks an answered one again nor removes results', () => {
  const resume_value = {
    type: 'selection',
    value: 0,
    approval_id: 'a',
    remember_today: false,
    resume_at: '',
  };
  const results = {
    actions: ['{}'],
    report_key: 'u/1',
    report_name: '报告',
    report_preview_markdown: '# 报告',
  };
  const answered = { approval_id: 'a', resume_value };
  const local = { ...answer, ...results, interrupts: [answered] } as ChatMessage;
  const empty = { actions: [], report_key: '', report_name: '', report_preview_markdown: '' };
  const interrupts = [{ approval_id: 'a' }, { approval_id: 'b' }];
  expect(after([{ type: 'response_message', v: { id: 7, ...empty, interrupts } }], local)).toMatchObject({
    ...local,
    interrupts: [answered, { approval_id: 'b' }],
  });
});

test("an error never replaces the user's message", () => {
  const question: ChatMessage = { id: 6, type: 'USER', message: '问' };
  expect(applyFrame([question], frame({ type: 'e', v: '出错了' }, { target: 6 }))).toEqual([question]);
});

test.each([
  [
    'the local copy',
    [
      {
        id: 't1',
        type: 'USER',
        message: '问',
        waiting: true,
        files: [{ key: 'k', mime_type: '', origin_file_name: '目录.pdf' }],
      },
    ],
  ],
  [
    'the local copy, even if it has also been loaded from the service',
    [
      { id: 't1', type: 'USER', message: '问', waiting: true },
      {
        id: 6,
        type: 'USER',
        message: '问',
        files: [{ key: 'k', mime_type: '', origin_file_name: '目录.pdf' }],
      },
    ],
  ],
])('the stored message replaces %s', (_, messages) => {
  const v = {
    id: 6,
    type: 'USER',
    message: '问',
    files: [{ key: 'k', mime_type: '', origin_file_name: '' }],
  };
  const next = applyFrame(
    messages as ChatMessage[],
    frame({ type: 'query_message', v }, { waitingMessageId: 't1' }),
  );
  expect(next).toMatchObject([{ id: 6, files: [{ origin_file_name: '目录.pdf' }] }]);
  expect(next[0]?.waiting).toBeUndefined();
});

test('a report is streamed, then gets its key, or is removed without one', () => {
  const started = [
    { type: 'rc', mid: 7, v: '# 报' },
    { type: 'rc', mid: 7, v: '告' },
  ];
  const writing = after(started);
  expect(writing).toMatchObject({ report_generating: true, report_preview_markdown: '# 报告' });
  expect(actionsOf(writing)).toEqual([{ index: 2, type: 'report', key: '', name: '' }]);
  const done = after([...started, { type: 'rc_done', mid: 7, report_key: 'u/1', report_name: '报告' }]);
  expect(actionsOf(done)).toEqual([{ index: 2, type: 'report', key: 'u/1', name: '报告' }]);
  expect(actionsOf(after([...started, { type: 'rc_done', mid: 7 }]))).toEqual([]);
});

test('a list of prospects is added once and updated in place', () => {
  const message = after([
    { type: 'chat_card', mid: 7, v: { id: 77, title: '德国客户', status: '进行中' } },
    { type: 'chat_card', mid: 7, v: { id: 77, title: '德国客户' } },
    { type: 'chat_card_update', mid: 7, v: { id: 77, status: '已完成' } },
    { type: 'chat_card_update', mid: 7, v: { id: 78, title: '法国客户' } },
  ]);
  expect(actionsOf(message).map((action) => action['card'])).toMatchObject([
    { id: 77, chat_id: 5, title: '德国客户', status: '已完成', updated_at: '2026-01-01T00:00:00.000Z' },
    { id: 78, title: '法国客户' },
  ]);
});

const record = (id: number) => ({ id, role: 'importer' });
test('each customs frame adds a round of new records; invalid stored ones keep their place', () => {
  const invalid = { role: 'neither' };
  const stored = { type: 'tendata', index: 9, record: [record(1), invalid, record(2)], record_size: [3] };
  const message = after(
    [
      { type: 'tendata', mid: 7, company_name: ' Muster GmbH ', v: [record(2), record(3)] },
      { type: 'tendata', mid: 7, v: [record(3)] },
      { type: 'tendata', mid: 7, v: [record(4)] },
    ],
    { ...answer, actions: ['no json', JSON.stringify(stored)] },
  );
  const action = JSON.parse(message?.actions?.[1] ?? '') as {
    record: unknown[];
    record_size: number[];
    company_name: string;
  };
  expect(action).toMatchObject({ index: TENDATA_ACTION_INDEX, company_name: 'Muster GmbH' });
  const rounds = splitTendataRecordsByRound(action.record, action.record_size);
  expect(rounds.map(({ size, records }) => ({ size, ids: records.map(({ id }) => id) }))).toEqual([
    { size: 3, ids: ['1', '2'] },
    { size: 1, ids: ['3'] },
    { size: 0, ids: [] },
    { size: 1, ids: ['4'] },
  ]);
});
