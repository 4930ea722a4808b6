import { expect, test } from 'vitest';
import { testService } from '../../../../service/testing';
import { openDraftStore } from '@/core/storage/draft-store';
import type { Sheet } from '../sheet/rows';
import { createChecks } from './checks';
import { persistInput } from './persist-input';
import type { PageDependencies } from './types';

testService({ as: 'complete' });

test('the stored note does not replace one that was typed before it was read', async () => {
  const stored = { text: 'Alpha GmbH', note: '看付款记录' };
  await openDraftStore({ prefix: 'checks_ida_' }).change('home', undefined, stored);
  const { store } = createChecks({ userId: () => 'ida' } as PageDependencies);
  const stop = persistInput(store, 'ida');
  store.getState().setNote('看海关数据');
  await expect.poll(() => store.getState().text).toBe('Alpha GmbH');
  expect(store.getState().note).toBe('看海关数据');
  stop();
});

test('an open table follows its edits in another window, without the rows submitted here', async () => {
  const device = openDraftStore({ prefix: 'checks_ida_' });
  const before = { chosen: [1, 2, 3] };
  await device.change('up-1', undefined, before);
  const { store } = createChecks({ userId: () => 'ida' } as PageDependencies);
  const stop = persistInput(store, 'ida');
  await expect.poll(() => store.getState().sheetEdits['up-1']).toEqual(before);
  const rows = [1, 2, 3, 4].map((row_no) => ({ row_no, company_name: `Firma ${row_no}`, valid: true }));
  const upload = { upload_id: 'up-1', rows, submitted_row_nos: [] };
  // Row 1 was submitted since the table was opened.
  const sheet = { upload, rows: rows.slice(1), selected: new Set([2, 3]) } as unknown as Sheet;
  store.setState({ sheet });
  const after = { rows: { 4: { company_name: 'Vier AG' } }, removed: [2], chosen: [1, 4] };
  await device.change('up-1', before, after);
  expect(store.getState().sheet?.rows.map((row) => row.company_name)).toEqual(['Firma 3', 'Vier AG']);
  expect([...store.getState().sheet!.selected]).toEqual([4]);
  stop();
});
