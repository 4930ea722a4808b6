import { expect, test } from 'vitest';
import { testService } from '../../../../service/testing';
import { openDraftStore } from '@/core/storage/draft-store';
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
