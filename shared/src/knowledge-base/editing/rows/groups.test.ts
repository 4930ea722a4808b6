import { expect, test } from 'vitest';
import { groupMessageRows, processSummaryOf, showAssistantLabelAfter } from './groups';
import type { EditRow, ToolRow } from './row';

const rows = (...kinds: EditRow['kind'][]) =>
  kinds.map((kind, at) => ({ kind, key: `${kind}-${at}` })) as unknown as EditRow[];

test.each([
  [
    'steps stand together and tell of the thinking',
    ['user', 'tool', 'tool', 'running', 'assistant'],
    'user *process assistant',
  ],
  ['without steps the thinking has its own line', ['user', 'running'], 'user *running'],
  [
    'steps of an earlier request tell nothing of this one',
    ['user', 'tool', 'user', 'running'],
    'user *process user *running',
  ],
  [
    'what follows a notice begins anew',
    ['assistant', 'assistant', 'notice', 'assistant'],
    '*assistant assistant notice *assistant',
  ],
] as const)('%s', (_, kinds, drawn) => {
  const items = groupMessageRows(rows(...kinds));
  const ofAssistant = ['process', 'running', 'assistant'];
  const names = items.map((item, at) => {
    const name = item.kind === 'row' ? item.row.kind : item.kind;
    return (ofAssistant.includes(name) && showAssistantLabelAfter(items[at - 1]) ? '*' : '') + name;
  });
  expect(names.join(' ')).toBe(drawn);
});

const step = (more: Partial<ToolRow>) => ({ title: '读取', status: 'done', ...more }) as ToolRow;
test.each([
  [[step({}), step({ status: 'running', title: '' })], { open: true, live: true, label: '正在处理…' }],
  [[step({}), step({ thinking: true })], { open: true, live: true, label: '正在思考…' }],
  [[step({ failed: true }), step({})], { open: true, live: false, failed: true, label: '查看过程' }],
  [[step({}), step({})], { open: false, label: '查看过程' }],
])('steps %#', (steps, summary) => expect(processSummaryOf(steps)).toMatchObject(summary));
