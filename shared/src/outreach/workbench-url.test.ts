import { expect, test } from 'vitest';
import { peekOutreachTabFromUrl } from './detail-url';
import {
  buildEmailRecordsDrillUrl,
  buildOutreachWorkbenchUrl,
  isOnOutreachWorkbenchRoot,
  readOutreachAgentIdFromUrl,
  readOutreachWorkbenchTabFromUrl,
} from './workbench-url';

test.each([
  [{ tab: 'workbench' }, '/outreach'],
  [
    { tab: 'email_records', agentId: 12, recordId: 99 },
    '/outreach?tab=email_records&agentId=12&record_id=99',
  ],
  [{ agentId: 0, q: 'a b' }, '/outreach?q=a+b'],
])('builds for %j the address %s', (scope, address) =>
  expect(buildOutreachWorkbenchUrl(scope)).toBe(address),
);
test('a dashboard figure links to the mails that it counts', () =>
  expect(buildEmailRecordsDrillUrl({ status: 'opened', period: 'today', sequence_no: 2 }, 7)).toBe(
    '/outreach?tab=email_records&agentId=7&status=opened&period=today&sequence_no=2',
  ));

test.each([
  ['/outreach', [true, null, 'workbench', null]],
  ['/outreach?tab=dashboard&agentId=7', [true, 7, 'dashboard', 'dashboard']],
  ['/outreach/detail?agentId=007&tab=x', [false, 7, 'workbench', 'task_config']],
  ['/outreach/new?agentId=12a', [false, null, 'workbench', null]],
])('parses %s', (address, [isOnRoot, agentId, tab, detailTab]) => {
  window.history.replaceState(null, '', `#${address}`);
  expect(isOnOutreachWorkbenchRoot()).toBe(isOnRoot);
  expect(readOutreachAgentIdFromUrl()).toBe(agentId);
  expect(readOutreachWorkbenchTabFromUrl()).toBe(tab);
  expect(peekOutreachTabFromUrl()).toBe(detailTab);
});
