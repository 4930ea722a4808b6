import { expect, it } from 'vitest';
import { CARD_RECOGNITION_PLACEHOLDER_NAME, type BackgroundCheckRecord } from '../types';
import { companyRecordMenuActions, companyRecordPrimaryAction } from './actions';
import { keepPositions } from './keep-positions';
import {
  companyInitial,
  companyRecordMeta,
  companyRecordProgress,
  companyRecordStatusPill,
} from './record-texts';

const record = (fields: Partial<BackgroundCheckRecord>): BackgroundCheckRecord => ({
  record_id: 1,
  origin: 'task',
  task_id: 7,
  seq: 0,
  status: 'succeeded',
  source: 'info',
  company_name: 'Acme',
  created_at: '2026-03-01T04:05:06',
  ...fields,
});
const inChat = { origin: 'chat', task_id: null };
const placeholder = { company_name: CARD_RECOGNITION_PLACEHOLDER_NAME };

it.each([
  [{ status: 'running', task_status: 'awaiting_confirm' }, '待确认', 'confirm', ['cancel_task']],
  [
    { status: 'pending', task_status: 'recognizing', ...placeholder },
    '识别中',
    'cancel_task',
    ['cancel_task'],
  ],
  [{ status: 'failed', task_status: 'recognizing' }, '识别中', 'cancel_task', ['retry', 'cancel_task']],
  [{ status: 'pending', chat_id: 12 }, '排队中', 'cancel', ['cancel', 'chat']],
  [{ status: 'pending', ...inChat }, '排队中', null, []],
  [{ status: 'running', prospect_company_basic_id: 3 }, '进行中', null, ['prospect']],
  [{ report_key: 'r', chat_id: 12 }, '已完成', 'report', ['report', 'chat', 'delete']],
  [
    { report_key: 'r', prospect_company_basic_id: 3, ...inChat },
    '已完成',
    'report',
    ['report', 'prospect', 'delete'],
  ],
  [{ chat_id: 12 }, '已完成', 'chat', ['chat', 'delete']],
  [{ chat_id: 0, prospect_company_basic_id: 1.5 }, '已完成', null, ['delete']],
  [{ status: 'failed' }, '失败', 'retry', ['retry', 'delete']],
  [{ status: 'failed', ...placeholder }, '失败', null, ['delete']],
  [{ status: 'skipped' }, '已取消', 'retry', ['retry', 'delete']],
  [{ status: 'canceled', ...inChat }, '已取消', null, ['delete']],
  [{ status: 'archived' }, 'archived', null, []],
] satisfies [Partial<BackgroundCheckRecord>, string, string | null, string[]][])(
  '%j has the status %s, the action %s and the menu %j',
  (fields, label, primary, menu) => {
    const shown = record(fields);
    expect(companyRecordStatusPill(shown).label).toBe(label);
    expect(companyRecordPrimaryAction(shown)).toBe(primary);
    expect(companyRecordMenuActions(shown)).toEqual(menu);
  },
);

const NOW = Date.parse('2026-03-01T12:00:00Z');
it.each([
  ['2026-03-01T11:59:30.123456', 25, '预计还需 91 秒'],
  ['2026-03-01T19:59:30+08:00', 25, '预计还需 90 秒'],
  ['2026-03-01T11:59:59Z', 4, '预计还需 119 秒'],
  ['2026-03-01T11:58:00.500Z', 96, '预计还需 1 秒'],
  ['2026-03-01T11:56:40Z', 96, '即将完成'],
  ['2026-03-01T13:00:00Z', 4, '预计还需 120 秒'],
  [null, 4, '正在背调'],
  ['soon', 4, '正在背调'],
])('a check started at %s is at %d percent: %s', (started_at, percent, label) =>
  expect(companyRecordProgress(record({ status: 'running', started_at }), NOW)).toEqual({ percent, label }),
);

it('omits unknown details; takes the initial from any script', () => {
  expect(companyRecordMeta(record({ domain: ' acme.com ', source: 'file', created_at: 'x' }))).toBe(
    'acme.com',
  );
  expect(['  «élan»', '«3M»', 'ßtern', '宁波', '—'].map(companyInitial)).toEqual(['É', '3', 'S', '宁', '?']);
});

it('keeps the positions of records; unlisted ones have no actions', () => {
  const before = [1, 2, 3].map((id) => record({ record_id: id, status: 'pending' }));
  const current = [record({ record_id: 9 }), { ...before[1]!, status: 'running' }, before[2]!];
  const updated = keepPositions(before, current);
  expect(updated.map(({ record_id: id, status }) => `${id} ${status}`)).toEqual([
    '1 已不在列表中',
    '2 running',
    '3 pending',
    '9 succeeded',
  ]);
  expect(companyRecordMenuActions(updated[0]!)).toEqual([]);
  expect(keepPositions(updated, current)).toBe(updated);
});
