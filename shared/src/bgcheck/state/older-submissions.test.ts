import { expect, test } from 'vitest';
import { unansweredRequests } from '@/core/http/unanswered-requests';
import { currentSession } from '@/core/session/current-session';
import { adoptOlderSubmissions } from './older-submissions';

test("a submission stays its user's if another one opens the page first, and is taken over only once", () => {
  const work = JSON.stringify(['ida', ['typed', '', [{ company_name: 'ACME' }]]]);
  localStorage.setItem('sw.checks.handed_in', JSON.stringify({ token: 'old', work }));
  currentSession().userId = 'tom';
  adoptOlderSubmissions();
  currentSession().userId = 'ida';
  expect(unansweredRequests.of('checks ida')).toMatchObject([{ token: 'old', items: ['ACME'] }]);
  unansweredRequests.forget('old');
  adoptOlderSubmissions();
  expect(unansweredRequests.of('checks ida')).toEqual([]);
  currentSession().userId = undefined;
});
