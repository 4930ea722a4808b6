import { expect, test } from 'vitest';
import type { ChatInterrupt, ChatMessage } from './types';
import { resolveInterruptArrayIndex, splitTextByInterruptTags } from './interrupt-places';
import { findComposerInterrupt } from './interrupts';

const pending = (message: string): ChatInterrupt => ({ message });
const answered: ChatInterrupt = {
  resume_value: { type: 'selection', value: 0, approval_id: null, remember_today: false, resume_at: '' },
};
const answer = (
  id: number,
  interrupts: (ChatInterrupt | null)[],
  type: ChatMessage['type'] = 'SYSTEM',
): ChatMessage => ({
  id,
  chat_id: 5,
  type,
  message: '',
  interrupts,
});

test('tag indices skip null entries', () => {
  const list = [null, pending('A'), null, pending('B')];
  expect([0, 1, 2].map((index) => resolveInterruptArrayIndex(list, index))).toEqual([1, 3, null]);
});

test.each([
  ['<interrupt index=0 />', [{ kind: 'interrupt', displayIndex: 0 }]],
  [
    'a<INTERRUPT  index=2/>b',
    [
      { kind: 'text', text: 'a' },
      { kind: 'interrupt', displayIndex: 2 },
      { kind: 'text', text: 'b' },
    ],
  ],
  ['<interrupt index="0" />', [{ kind: 'text', text: '<interrupt index="0" />' }]],
  ['', []],
])('%s splits at its tags', (text, parts) => expect(splitTextByInterruptTags(text)).toEqual(parts));

const invalidlyAnswered = { resume_value: { value: 1 } } as unknown as ChatInterrupt;
test.each([
  ['the last open question', [answered, pending('B'), pending('C')], 2],
  ['no question of an older answer', [answered], undefined],
  ['a question whose answer is invalid', [invalidlyAnswered], 0],
])('the composer shows %s', (_, interrupts, index) => {
  const messages = [answer(1, [pending('old')]), answer(2, interrupts), answer(3, [], 'CANCELLED')];
  expect(findComposerInterrupt(messages)?.interruptIndex).toBe(index);
});
