import { expect, test } from 'vitest';
import type { ChatInterrupt } from '@/conversation/types';
import { buildMessageWithInterruptsNodes, readAnswerItems } from './anchors';

const TEXT = '0123456789012345678901234567890123456789';
const action = (type: string, index: number, more: object = {}) => JSON.stringify({ type, index, ...more });
const report = (index: number, key?: string) => action('report', index, { key });
const prospects = (index: number, id: unknown = 1) => action('chat_card', index, { card: { id } });
const company = (index: number, id: number) => action('company_basic', index, { company_basic: { id } });
const customs = (index: number) => action('tendata', index, { record: [] });
const answered = (start_index?: number) =>
  ({ start_index, resume_value: { type: 'selection', value: 1 } }) as unknown as ChatInterrupt;
const open: ChatInterrupt = { message: '?' };

interface Case {
  text?: string;
  actions?: string[];
  interrupts?: (ChatInterrupt | null)[];
  status?: string;
  drawn: string;
}
test.each<[string, Case]>([
  ['nothing but text', { drawn: '0-40' }],
  ['nothing at all', { text: '', drawn: '' }],
  [
    'results without text',
    {
      text: '',
      actions: [customs(3), prospects(9), customs(0), report(0, 'k')],
      drawn: 'report chat_card customs-0 customs-1',
    },
  ],
  ['a company twice', { actions: [company(99_999, 8), company(5, 8)], drawn: '0-40 company-8' }],
  ['a finished report', { actions: [report(3, 'k')], drawn: '0-40 report' }],
  ['a report being written', { actions: [report(3)], drawn: '0-3 report 3-40' }],
  ['a list without an id', { actions: [prospects(3, 'x'), prospects(5)], drawn: '0-5 chat_card 5-40' }],
  [
    'positions of answered questions are relative',
    { interrupts: [answered(10), null, answered(5)], drawn: '0-10 interrupt-0 10-15 interrupt-2 15-40' },
  ],
  [
    'a negative position',
    { interrupts: [answered(10), answered(-20)], drawn: 'interrupt-1 0-10 interrupt-0 10-40' },
  ],
  [
    'question before card at the same position',
    { actions: [customs(10)], interrupts: [answered(10)], drawn: '0-10 interrupt-0 customs-0 10-40' },
  ],
  [
    'open questions at the end',
    {
      actions: [customs(99_999)],
      interrupts: [open, answered()],
      drawn: 'interrupt-1 0-40 customs-0 interrupt-0',
    },
  ],
  [
    'questions named by the status',
    {
      interrupts: [null, answered(1), open, open],
      status: 'a<interrupt index=0/><INTERRUPT  index=1 />',
      drawn: '0-40 interrupt-3',
    },
  ],
])('%s', (_, { text = TEXT, actions, interrupts, status, drawn }) => {
  let at = 0;
  const parts = buildMessageWithInterruptsNodes(readAnswerItems(actions, interrupts, status), text).map(
    (part) => (part.kind === 'text' ? `${at}-${(at += part.text.length)}` : part.key),
  );
  expect(parts.join(' ')).toBe(drawn);
});

test("keeps the text's key when a card moves with the end of a growing text", () => {
  const items = readAnswerItems([prospects(99_999)], [], '');
  const keys = [
    buildMessageWithInterruptsNodes(readAnswerItems([], [], ''), '一'),
    buildMessageWithInterruptsNodes(items, '一二'),
    buildMessageWithInterruptsNodes(items, '一二三'),
  ];
  expect(keys.map(([piece]) => piece?.key)).toEqual(['after-start', 'after-start', 'after-start']);
});
