/*
 * Checks where a message leads: an address within outreach, the dialog for mail accounts, or
 * nowhere. The table covers how link, assistant and event combine into an address.
 */
import { expect, test } from 'vitest';
import type { InboxMessage } from './api';
import { resolveInboxOpenTarget } from './open-target';

const pool = 'outreach/detail?tab=prospect_pool';

// A link with a query wins and gets the assistant's id only if it names none: `agentId=3` stays
// although the message says 5. A link without a query gives way to the assistant's page. An id of
// 0 counts as no assistant, so `outreach/new` is used.
test.each<[Partial<InboxMessage>, string]>([
  [{ event_key: 'handoff', deep_link: pool, agent_id: 7 }, `/${pool}&agentId=7&advice_states=handoff`],
  [
    { event_key: 'plan_confirmation', deep_link: '/outreach/detail?agentId=3&tab=dashboard', agent_id: 5 },
    '/outreach/detail?agentId=3&tab=dashboard',
  ],
  [
    { event_key: ' pool_fill ', deep_link: '/outreach', agent_id: 7 },
    '/outreach/detail?agentId=7&tab=prospect_pool&advice_states=new_in_pool',
  ],
  [
    { event_key: 'mail_reply', agent_id: 7, payload: { company_name: ' Hartwell & Finch ' } },
    '/outreach/detail?agentId=7&tab=prospect_pool&company_name=Hartwell+%26+Finch',
  ],
  [
    { event_key: 'mail_reply', agent_id: 7, payload: { company_name: ' ' } },
    '/outreach/detail?agentId=7&tab=prospect_pool',
  ],
  [{ event_key: 'handoff' }, '/outreach'],
  [{ event_key: 'handoff', deep_link: 'outreach/new', agent_id: 0 }, '/outreach/new'],
])('opens for %j the address %s', (message, address) =>
  expect(resolveInboxOpenTarget({ id: 1, ...message })).toEqual({ kind: 'outreach', address }),
);

test('opens nothing for service news, and the account settings for an unusable mailbox', () => {
  const message = { id: 1, event_key: 'account_unavailable', deep_link: pool };
  expect(resolveInboxOpenTarget(message)).toEqual({ kind: 'profile_outreach_accounts' });
  // The category is decided before the event, and spaces around it do not matter.
  expect(resolveInboxOpenTarget({ ...message, category: ' general ' })).toEqual({ kind: 'none' });
});
