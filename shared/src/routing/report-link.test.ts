import { afterEach, expect, it } from 'vitest';
import { readReportFileIdFromPath } from './report-link';

afterEach(() => window.history.replaceState(null, '', '/'));

it.each([
  ['/#/knowledge-base/files/report/abc%20def?name=x', 'abc def'],
  ['/knowledge-base/files/report/7?name=x', '7'],
  ['/#/knowledge-base/files/report/100%', '100%'],
  ['/#/chat/5', null],
])('reads from %s the report %s', (address, id) => {
  window.history.replaceState(null, '', address);
  expect(readReportFileIdFromPath()).toBe(id);
});
