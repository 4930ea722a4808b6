import { expect, test } from 'vitest';
import { groupMessageRows, processSummaryOf, showAssistantLabelAfter } from './groups';
import type { EditRow, ToolRow } from './row';

const rows = (...kinds: EditRow['kind'][]) =>
  kinds.map((kind, index) => ({ kind, key: `${kind}-${index}` })) as unknown as EditRow[];

// In the expected items, "*" stands for the assistant's name above an item.
test.each([
  ['groups tools', ['user', 'tool', 'tool', 'assistant'], 'user *tools assistant'],
  [
    'names the assistant after each request',
    ['user', 'tool', 'user', 'thinking'],
    'user *tools user *thinking',
  ],
  [
    'repeats the name after a notice',
    ['assistant', 'assistant', 'notice', 'assistant'],
    '*assistant assistant notice *assistant',
  ],
] as const)('%s', (_, kinds, expected) => {
  const items = groupMessageRows(rows(...kinds));
  const ofAssistant = ['tools', 'thinking', 'assistant'];
  const names = items.map((item, index) => {
    const name = item.kind === 'row' ? item.row.kind : item.kind;
    return (ofAssistant.includes(name) && showAssistantLabelAfter(items[index - 1]) ? '*' : '') + name;
  });
  expect(names.join(' ')).toBe(expected);
});

const tool = (more: Partial<ToolRow>) => ({ title: '读取', status: 'done', ...more }) as ToolRow;
test.each([
  ['the running tool', [tool({}), tool({ status: 'running' })], { isLive: true, label: '读取' }],
  ['thinking between tools', [tool({}), tool({ thinking: true })], { isLive: true, label: '正在思考…' }],
  [
    'a failure before a success',
    [tool({ status: 'failed' }), tool({})],
    { isLive: false, hasFailed: true, label: '查看过程' },
  ],
  [
    'a stopped tool, which has not failed',
    [tool({ status: 'stopped' })],
    { isLive: false, hasFailed: false, label: '查看过程' },
  ],
])('summarizes %s', (_, tools, summary) => expect(processSummaryOf(tools)).toMatchObject(summary));
