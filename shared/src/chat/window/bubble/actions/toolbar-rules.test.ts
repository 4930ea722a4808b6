import { expect, test } from 'vitest';
import type { ChatInterrupt, ChatMessage } from '@/conversation/types';
import { readPoints, signedPoints } from './points';
import { getMessageToolbarVisible, toolbarActions, type ToolbarSituation } from './toolbar-rules';

const alone: ToolbarSituation = {
  isStreaming: false,
  isSelecting: false,
  composerInterrupt: null,
  ownChat: true,
  mode: 'normal',
  isNativePhone: false,
};
const answer: ChatMessage = { id: 2, type: 'SYSTEM', message: '好的' };
const payload: ChatInterrupt = { message: '继续吗？' };
const asking = { messageId: '2', chatId: 1, interruptIndex: 0, payload };
const ALL = 're-edit copy favourite like dislike share delete';

test.each<[string, Partial<ChatMessage>, Partial<ToolbarSituation>, string]>([
  ['an answer', {}, {}, ALL],
  ['a question', { type: 'USER' }, {}, 're-edit copy favourite share delete'],
  ['a question that was not sent', { type: 'USER', failed: true }, {}, 're-edit copy delete'],
  ['an error', { type: 'ERROR' }, {}, 're-edit copy favourite delete'],
  ['a refused question', { type: 'VIOLATION' }, {}, 'copy favourite delete'],
  [
    'a stopped answer without text',
    { type: 'CANCELLED', message: '' },
    {},
    're-edit copy favourite share delete',
  ],
  ["a colleague's chat", {}, { ownChat: false }, 'copy share'],
  ['a phone', {}, { isNativePhone: true }, 're-edit copy like dislike select-text share delete'],
  ["a colleague's chat on a phone", {}, { isNativePhone: true, ownChat: false }, 'copy select-text share'],
  ['a shared chat', {}, { mode: 'sharing' }, 'copy'],
  ['a streaming answer', {}, { isStreaming: true }, ''],
  ['messages being selected', {}, { isSelecting: true }, ''],
  ['a question that can be answered', { interrupts: [payload] }, { composerInterrupt: asking }, ''],
  ['a question that can no longer be answered', { interrupts: [payload] }, {}, ALL],
  ['an empty answer', { message: '' }, {}, ''],
])('%s', (_, more, situation, actions) => {
  const message = { ...answer, ...more };
  const current = { ...alone, ...situation };
  expect(getMessageToolbarVisible(message, current) ? toolbarActions(message, current).join(' ') : '').toBe(
    actions,
  );
});

const DETAILS = [{ title: '检索', points: -3 }];
test.each([
  [0, DETAILS, '0'],
  ['1234', DETAILS, '1,234'],
  [5, undefined, null],
  [5, [], '免费'],
  ['0', [], '免费'],
  [0, [], null],
  ['', [], null],
  [undefined, DETAILS, null],
])('a total of %j with %j shows %j', (total_points, points_details, text) => {
  const note = readPoints({ ...answer, total_points, points_details });
  expect(note && (note.kind === 'free' ? '免费' : note.total)).toBe(text);
});

test('shows refunded points with a plus sign', () =>
  expect([-3, 0, 2, '4'].map(signedPoints)).toEqual(['-3', '0', '+2', '+4']));
