import { expect, test } from 'vitest';
import type { ChatMessage } from '../types';
import { mergeServerDataWithMemory } from '../messages/merge-three-ways';
import { ChatSession } from '../chat-session';

const held: ChatMessage = { id: 7, chat_id: 5, type: 'SYSTEM', message: '答案是', status: '查找' };
const snapshot = { assistant_message_id: '7', message: '答案是德国', status: '查找', last_event_id: '3-20' };

test.each([
  ['older than what has streamed in', '3-21', '答案是', '3-21'],
  ['newer', '3-19', '答案是德国', '3-20'],
  // Only a snapshot has a known last frame after which the stream can continue, so its text is used even if
  // it is shorter.
  ['the only copy with a known end', undefined, '答案是德国', '3-20'],
])('a snapshot that is %s', (_, heldUpTo, message, goesOnAfter) => {
  const session = new ChatSession();
  session.messages.write(5, [{ ...held, message: heldUpTo ? held.message : '答案是德国和法' }]);
  session.eventIds.storeEventId(5, heldUpTo, 7);
  session.recovery.applySnapshot(5, snapshot);
  expect(session.messages.find(5, 7)?.message).toBe(message);
  expect(session.eventIds.resolveStoredEventId(5)).toBe(goesOnAfter);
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

test('a question counts as answered if either copy contains the answer', () => {
  const resume_at = '2026-01-01T10:00:00Z';
  const resume_value = {
    type: 'selection',
    value: 0,
    approval_id: 'a',
    remember_today: false,
    resume_at,
  } as const;
  const [open, answered] = [{ approval_id: 'a' }, { approval_id: 'a', resume_value }];
  for (const [here, there, expected] of [
    [open, answered, answered],
    [answered, open, answered],
    [open, open, open],
  ] as const) {
    const session = new ChatSession();
    session.messages.write(5, [{ ...held, interrupts: [here] }]);
    session.recovery.applySnapshot(5, { ...snapshot, interrupts: [there] });
    expect(session.messages.find(5, 7)?.interrupts).toEqual([expected]);
    const current = [{ ...held, interrupts: [here] }];
    const server = [{ ...held, interrupts: [there] }];
    expect(
      mergeServerDataWithMemory({
        atRequest: current,
        current,
        incomingMessages: server,
        keepsLocalText: () => true,
      })[0]?.interrupts,
    ).toEqual([expected]);
  }
});
