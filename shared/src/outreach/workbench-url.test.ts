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
  ['/outreach', { isRoot: true, agentId: null, tab: 'workbench', detailTab: null }],
  [
    '/outreach?tab=dashboard&agentId=7',
    { isRoot: true, agentId: 7, tab: 'dashboard', detailTab: 'dashboard' },
  ],
  [
    '/outreach/detail?agentId=007&tab=unknown',
    { isRoot: false, agentId: 7, tab: 'workbench', detailTab: 'task_config' },
  ],
  ['/outreach/new?agentId=12a', { isRoot: false, agentId: null, tab: 'workbench', detailTab: null }],
])('parses %s', (address, expected) => {
  window.history.replaceState(null, '', `#${address}`);
  expect({
    isRoot: isOnOutreachWorkbenchRoot(),
    agentId: readOutreachAgentIdFromUrl(),
    tab: readOutreachWorkbenchTabFromUrl(),
    detailTab: peekOutreachTabFromUrl(),
  }).toEqual(expected);
});
