import { expect, test } from 'vitest';
import { emptyDraft } from '../request/draft';
import type { SendTicket } from '../request/send-ticket';
import { carriedOut } from './saved-changes';

const request = (id: string, revision: number): SendTicket => ({
  id,
  revision,
  draft: emptyDraft(),
  text: id,
  sessionId: 'ended',
  after: 0,
  time: 0,
  state: 'accepted',
});
const saved = (revision: number) => ({ revision, isRestored: false });
const restored = (revision: number) => ({ revision, isRestored: true });

test.each([
  { when: 'each has saved a change', changes: [saved(1), saved(2), saved(3)], finished: ['A', 'B', 'C'] },
  { when: 'B or C has saved a change', changes: [saved(1), saved(2)], finished: ['A'] },
  {
    when: 'a change follows a restored page, so that it belongs to another conversation',
    changes: [saved(1), saved(2), restored(3), saved(4)],
    finished: ['A'],
  },
])('finds the requests that were carried out when $when', ({ changes, finished }) => {
  const tickets = [request('A', 0), request('B', 1), request('C', 1)];
  expect(carriedOut(tickets, changes).map(({ id }) => id)).toEqual(finished);
});
