import { expect, test } from 'vitest';
import type { ChatMessage } from '../types';
import { mergeServerDataWithMemory } from '../messages/merge-three-ways';
import { ChatSession } from '../chat-session';

const answer: ChatMessage = { id: 7, chat_id: 5, type: 'SYSTEM', message: '答案是', status: '查找' };
const snapshot = { assistant_message_id: '7', message: '答案是德国', status: '查找', last_event_id: '3-20' };

test.each([
  {
    rule: 'keeps a newer local text',
    local: { text: '答案是', lastEvent: '3-21' },
    merged: { text: '答案是', lastEvent: '3-21' },
  },
  {
    rule: 'replaces an older local text',
    local: { text: '答案是', lastEvent: '3-19' },
    merged: { text: '答案是德国', lastEvent: '3-20' },
  },
  {
    rule: 'replaces even a longer local text if its last event is unknown, because the stream cannot continue after it',
    local: { text: '答案是德国和法', lastEvent: undefined },
    merged: { text: '答案是德国', lastEvent: '3-20' },
  },
  {
    rule: 'does not bring back a text that was withdrawn',
    local: { text: '', lastEvent: undefined, type: 'VIOLATION' as const },
    merged: { text: '', lastEvent: '3-20' },
  },
])('a snapshot $rule', ({ local, merged }) => {
  const session = new ChatSession();
  session.messages.write(5, [{ ...answer, type: local.type ?? 'SYSTEM', message: local.text }]);
  session.eventIds.storeEventId(5, local.lastEvent, 7);
  session.recovery.applySnapshot(5, snapshot);
  expect(session.messages.find(5, 7)?.message).toBe(merged.text);
  expect(session.eventIds.resolveStoredEventId(5)).toBe(merged.lastEvent);
});

test('a snapshot adds a missing answer with its report and questions', () => {
  const session = new ChatSession();
  const report = { report_generating: true, report_preview_markdown: '# 报', report_anchor_index: 2 };
  session.recovery.applySnapshot(5, { ...snapshot, ...report, interrupts: [{ approval_id: 'a' }] });
  expect(session.messages.read(5)).toMatchObject([
    {
      chat_id: 5,
      type: 'SYSTEM',
      isGenerating: true,
      report_preview_markdown: '# 报',
      interrupts: [{ approval_id: 'a' }],
      actions: ['{"index":2,"type":"report","key":"","name":""}'],
    },
  ]);
});

const open = { approval_id: 'a' };
const answered = {
  ...open,
  resume_value: {
    type: 'selection',
    value: 0,
    approval_id: 'a',
    remember_today: false,
    resume_at: '2026-01-01T10:00:00Z',
  },
} as const;
test.each([
  { place: "only in the service's copy", local: open, incoming: answered, merged: answered },
  { place: 'only in the local copy', local: answered, incoming: open, merged: answered },
  { place: 'in neither copy', local: open, incoming: open, merged: open },
])('merges a question that is answered $place', ({ local, incoming, merged }) => {
  const current = [{ ...answer, interrupts: [local] }];

  const session = new ChatSession();
  session.messages.write(5, current);
  session.recovery.applySnapshot(5, { ...snapshot, interrupts: [incoming] });
  expect(session.messages.find(5, 7)?.interrupts).toEqual([merged]);

  const [afterRead] = mergeServerDataWithMemory({
    atRequest: current,
    current,
    incomingMessages: [{ ...answer, interrupts: [incoming] }],
    keepsLocalText: () => true,
  });
  expect(afterRead?.interrupts).toEqual([merged]);
});
