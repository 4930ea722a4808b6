import { expect, test } from 'vitest';
import { groupMessageRows, processSummaryOf, showAssistantLabelAfter } from './groups';
import type { EditRow, ToolRow } from './row';

const rows = (...kinds: EditRow['kind'][]) =>
  kinds.map((kind, index) => ({ kind, key: `${kind}-${index}` })) as unknown as EditRow[];

test.each([
  [
    'groups steps, which also show the thinking',
    ['user', 'tool', 'tool', 'running', 'assistant'],
    'user *process assistant',
  ],
  ['shows thinking in its own row without steps', ['user', 'running'], 'user *running'],
  [
    'does not use the steps of an earlier request',
    ['user', 'tool', 'user', 'running'],
    'user *process user *running',
  ],
  [
    'repeats the name after a notice',
    ['assistant', 'assistant', 'notice', 'assistant'],
    '*assistant assistant notice *assistant',
  ],
] as const)('%s', (_, kinds, expected) => {
  const items = groupMessageRows(rows(...kinds));
  const ofAssistant = ['process', 'running', 'assistant'];
  const names = items.map((item, index) => {
    const name = item.kind === 'row' ? item.row.kind : item.kind;
    return (ofAssistant.includes(name) && showAssistantLabelAfter(items[index - 1]) ? '*' : '') + name;
  });
  expect(names.join(' ')).toBe(expected);
});

const step = (more: Partial<ToolRow>) => ({ title: '读取', status: 'done', ...more }) as ToolRow;
test.each([
  [[step({}), step({ status: 'running', title: '' })], { open: true, live: true, label: '正在处理…' }],
  [[step({}), step({ thinking: true })], { open: true, live: true, label: '正在思考…' }],
  [[step({ failed: true }), step({})], { open: true, live: false, failed: true, label: '查看过程' }],
  [[step({}), step({})], { open: false, label: '查看过程' }],
])('summarizes steps %#', (steps, summary) => expect(processSummaryOf(steps)).toMatchObject(summary));
