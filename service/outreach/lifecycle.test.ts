import { expect, test } from 'vitest';
import { requestAs } from '../ask';
import { DAY, MINUTE, SECOND } from '../core/clock';
import { createService } from '../core/service';

interface Step {
  step_key: string;
  status: string;
  email_status?: string;
  contact_name: string;
  scheduled_at: string;
  executed_at: string | null;
  full_text: string;
}
interface Member {
  company_basic_id: number;
  pool_status: string;
  reviews: { id: number; kind: string }[];
  plan: { workflow_id: string; kind: string; steps: Step[]; all_steps: Step[] };
}

function client() {
  const service = createService();
  const ask = requestAs(service, 'complete');
  const read = async (method: string, path: string, body?: unknown) => (await ask(method, path, body)).json();
  const pool = async (query = '', agent = 21): Promise<Member[]> =>
    (await read('GET', `/agents/${agent}/outreach-pool?page_size=200&${query}`)).data.items;
  const member = async (id: number): Promise<Member> =>
    (await read('GET', `/agents/21/outreach-pool/members/${id}`)).data;
  const waitingForFirstMail = async () =>
    (await pool('pool_status=pending_approval')).filter(
      ({ plan, reviews }) => plan?.kind === 'step' && plan.steps.length > 0 && !reviews.length,
    );
  return { service, ask, read, pool, member, waitingForFirstMail };
}

test('an approved mail is sent as edited, gets a reply, and the customer is handed over to the user', async () => {
  const { service, ask, read, member, pool, waitingForFirstMail } = client();
  const first = await waitingForFirstMail();
  const unreadBefore = (await read('GET', '/outreach/email-records/unread-count')).data.unread_count;
  // The first of every four mails sent gets a reply.
  for (const { plan } of first.slice(0, 4))
    await ask('POST', `/mission/workflows/${plan.workflow_id}/steps/${plan.steps[0]?.step_key}/approve`, {
      edited_params: { body: '<p>My own words</p>' },
      send_immediately: true,
    });
  service.clock.advance(2 * MINUTE);
  const after = await Promise.all(first.slice(0, 4).map(({ company_basic_id }) => member(company_basic_id)));
  expect(after.map(({ plan }) => plan.all_steps[0]?.status)).toEqual(Array(4).fill('COMPLETED'));
  expect(after[0]?.plan.all_steps[0]?.full_text).toBe('<p>My own words</p>');
  const answered = after.find(({ reviews }) =>
    reviews.some(({ kind }) => kind === 'outreach_complete'),
  ) as Member;
  expect(answered.plan.all_steps[0]?.email_status).toBe('replied');
  expect(answered.pool_status).toBe('pending_approval');
  // The reply appears in the mail records and in the dashboard.
  const mails = await read('GET', `/outreach/email-records?company_basic_id=${answered.company_basic_id}`);
  expect(mails.data).toMatchObject({ unread_reply_count: 1, items: [{ replied: true, reply_unread: true }] });
  // It also arrives in the mailbox, where the user continues the conversation.
  const inbox = (await read('GET', '/email/messages?account_id=1&folder=INBOX')).data;
  expect(inbox.map(({ subject }: { subject: string }) => subject)).toContain(
    `Re: ${mails.data.items[0].subject}`,
  );
  const { actions } = (await read('GET', '/outreach/dashboard')).data;
  expect(actions.find(({ key }: { key: string }) => key === 'unread').count).toBe(unreadBefore + 1);

  const company_basic_ids = [answered.company_basic_id];
  const { data } = await read('POST', `/agents/21/reviews/${answered.reviews[0]?.id}/confirm`, {
    company_basic_ids,
  });
  expect(data.results).toMatchObject([{ ok: true }]);
  expect(await member(answered.company_basic_id)).toMatchObject({
    in_pool: false,
    pool_status: 'awaiting_human',
  });
  expect((await pool()).some(({ company_basic_id }) => company_basic_id === answered.company_basic_id)).toBe(
    false,
  );
});

test('full automation approves pending mails; switching it off reverts all approvals that the user did not give', async () => {
  const { read, ask, member, waitingForFirstMail } = client();
  const [own, other] = (await waitingForFirstMail()) as [Member, Member];
  await ask(
    'POST',
    `/mission/workflows/${own.plan.workflow_id}/steps/${own.plan.steps[0]?.step_key}/approve`,
    {},
  );
  const turn = (execution_mode: string) =>
    read('PUT', '/agents/21', { prompt_slots: { schedule: { execution_mode } } });
  const statuses = async ({ company_basic_id }: Member) =>
    (await member(company_basic_id)).plan.all_steps.map(({ status }) => status);
  const before = { own: await statuses(own), other: await statuses(other) };
  await turn('full_auto');
  expect(await waitingForFirstMail()).toEqual([]);
  expect(new Set(await statuses(other))).toEqual(new Set(['PENDING']));
  await turn('semi_auto');
  expect({ own: await statuses(own), other: await statuses(other) }).toEqual(before);
});

test('a mail that was cancelled is not shown as paused', async () => {
  const { ask, read, waitingForFirstMail } = client();
  const [{ company_basic_id, plan }] = (await waitingForFirstMail()) as [Member];
  const path = `/agents/21/outreach-pool/members/${company_basic_id}`;
  await ask('POST', `/mission/workflows/${plan.workflow_id}/steps/${plan.steps[0]?.step_key}/reject`, {});
  await ask('POST', `${path}/pause`);
  const { funnel, progress } = (await read('GET', path)).data.overview;
  const states = progress.steps.map(({ state }: { state: string }) => state);
  expect(states.toSorted()).toEqual(['cancelled', ...Array(states.length - 1).fill('paused')]);
  expect(funnel.todos.paused).toBe(states.length - 1);
});

test('a mail without approval cannot be sent at once', async () => {
  const { read, waitingForFirstMail } = client();
  const [{ plan }] = (await waitingForFirstMail()) as [Member];
  expect(await read('POST', `/mission/workflows/${plan.workflow_id}/send-now`)).toMatchObject({
    promoted_count: 0,
  });
});

test('after all mails to a company are approved, its follow-ups need no further approval', async () => {
  const { service, ask, member, waitingForFirstMail } = client();
  const approved = (await waitingForFirstMail()).slice(0, 3);
  for (const { plan } of approved)
    for (const { step_key } of plan.steps)
      await ask('POST', `/mission/workflows/${plan.workflow_id}/steps/${step_key}/approve`, {});
  const seen: string[][] = [];
  for (let week = 0; week < 3; week += 1) {
    service.clock.advance(7 * DAY);
    for (const { company_basic_id } of approved)
      seen.push((await member(company_basic_id)).plan.all_steps.map(({ status }) => status));
  }
  expect(seen.flat()).not.toContain('AWAITING_APPROVAL');
  // A reply ends the sequence of some companies early.
  expect(seen.some((statuses) => statuses.every((status) => status === 'COMPLETED'))).toBe(true);
});

test('immediate mails are sent one after another, and not while the assistant is paused', async () => {
  const { service, read, member, waitingForFirstMail } = client();
  const [one, two] = (await waitingForFirstMail()) as [Member, Member];
  const send = ({ plan }: Member) =>
    read('POST', `/mission/workflows/${plan.workflow_id}/steps/${plan.steps[0]?.step_key}/send-now`, {});
  expect(await send(one)).toEqual({ executed: true, already_done: false });
  expect(await send(two)).toEqual({ executed: false, already_done: false });
  expect(await send(one)).toEqual({ executed: true, already_done: true });
  await read('PUT', '/agents/21/schedule', { enabled: false });
  service.clock.advance(2 * MINUTE);
  expect((await member(two.company_basic_id)).plan.all_steps[0]?.status).toBe('PENDING');
  await read('PUT', '/agents/21/schedule', { enabled: true });
  expect((await member(two.company_basic_id)).plan.all_steps[0]?.status).toBe('COMPLETED');
});

test('a batch that sends at once sends one mail to each contact; follow-ups keep their time', async () => {
  const { service, read, pool, member } = client();
  const waiting = await pool('pool_status=pending_approval');
  const { company_basic_id } = waiting.find(({ plan }) => (plan?.steps.length ?? 0) > 3) as Member;
  // The second batch finds the first mails sent, or on their way.
  for (const action of ['approve', 'send_now']) {
    const asked = { action, company_basic_ids: [company_basic_id], send_immediately: true };
    await read('POST', '/agents/21/outreach-pool/batch', asked);
    service.clock.advance(2 * SECOND);
    await pool();
  }
  service.clock.advance(5 * MINUTE);
  const { all_steps } = (await member(company_basic_id)).plan;
  const sent = all_steps.filter(({ status }) => status === 'COMPLETED').map((step) => step.contact_name);
  expect(sent.length).toBeLessThan(all_steps.length);
  expect(sent.toSorted()).toEqual([...new Set(all_steps.map((step) => step.contact_name))].toSorted());
});

test.each(['approve', 'send_now'])(
  'a batch "%s" that sends at once sends no follow-up before the first mail to that person',
  async (action) => {
    const { service, ask, read, member, waitingForFirstMail } = client();
    const [{ company_basic_id, plan }] = (await waitingForFirstMail()) as [Member];
    const [first, ...others] = plan.steps;
    const followUp = others.find(({ contact_name }) => contact_name === first?.contact_name);
    const approved = action === 'approve' ? first : followUp;
    await ask('POST', `/mission/workflows/${plan.workflow_id}/steps/${approved?.step_key}/approve`, {});
    const asked = { action, company_basic_ids: [company_basic_id], send_immediately: true };
    await read('POST', '/agents/21/outreach-pool/batch', asked);
    service.clock.advance(2 * SECOND);
    await member(company_basic_id);
    service.clock.advance(MINUTE);
    const { all_steps } = (await member(company_basic_id)).plan;
    expect(all_steps.find(({ step_key }) => step_key === followUp?.step_key)?.status).not.toBe('COMPLETED');
  },
);

test('mails that became due while paused or unapproved keep their intervals when sent later', async () => {
  const { service, ask, read, member, waitingForFirstMail } = client();
  const [paused, unapproved] = (await waitingForFirstMail()) as [Member, Member];
  const approve = ({ plan }: Member) =>
    ask('POST', `/mission/workflows/${plan.workflow_id}/steps/${plan.steps[0]?.step_key}/approve`, {});
  const schedule = { workdays: [0, 1, 2, 3, 4, 5, 6], work_hours: '00:00-00:00' };
  await read('PUT', '/agents/21', { prompt_slots: { schedule } });
  const path = `/agents/21/outreach-pool/members/${paused.company_basic_id}`;
  await approve(paused);
  await read('POST', `${path}/pause`);
  service.clock.advance(14 * DAY);
  const then = service.world.time();
  await read('POST', `${path}/resume`);
  await approve(unapproved);
  service.clock.advance(4 * DAY);
  for (const { company_basic_id } of [paused, unapproved]) {
    const [first, ...others] = (await member(company_basic_id)).plan.all_steps;
    const next = others.find(({ contact_name }) => contact_name === first?.contact_name);
    expect(first?.executed_at).toSatisfy((time: string) => time >= then);
    expect(Date.parse(next?.scheduled_at ?? '')).toBeGreaterThan(Date.parse(then) + DAY);
  }
});

test('an overdue mail that is approved on a day off is sent at the time that its plan shows', async () => {
  const { service, ask, member, waitingForFirstMail } = client();
  const [{ company_basic_id, plan }] = (await waitingForFirstMail()) as [Member];
  const isSaturday = () => new Date(service.clock.now()).getUTCDay() === 6;
  service.clock.advance(7 * DAY);
  while (!isSaturday()) service.clock.advance(DAY);
  await ask('POST', `/mission/workflows/${plan.workflow_id}/steps/${plan.steps[0]?.step_key}/approve`, {});
  const readMail = async () => (await member(company_basic_id)).plan.all_steps[0];
  const planned = await readMail();
  service.clock.advance(3 * DAY);
  expect(await readMail()).toMatchObject({ status: 'COMPLETED', executed_at: planned?.scheduled_at });
});

test.each([
  ['a paused assistant', 22, 62058, 'paused_agent'],
  ['an expired mailbox', 23, 62058, 'paused_mailbox'],
])('%s sends nothing and returns the reason', async (_, agent, code, error) => {
  const { ask, pool } = client();
  const { plan } = (await pool('pool_status=pending_approval', agent))[0] as Member;
  const response = await ask(
    'POST',
    `/mission/workflows/${plan.workflow_id}/steps/${plan.steps[0]?.step_key}/approve`,
    {},
  );
  expect(response.status).toBe(409);
  expect(await response.json()).toMatchObject({ code, details: { error } });
});

test('a reauthorised mailbox sends again for its assistant', async () => {
  const { service, ask, pool } = client();
  const hosts = { imap_host: 'imap.lance.example', smtp_host: 'smtp.lance.example' };
  const mailbox = { email_address: 'sales@lance.example', imap_password: 'new', ...hosts };
  expect((await ask('POST', '/email-imap/accounts/connect', mailbox)).status).toBe(201);
  service.clock.advance(10 * SECOND);
  const { plan } = (await pool('pool_status=pending_approval', 23))[0] as Member;
  const step = `/mission/workflows/${plan.workflow_id}/steps/${plan.steps[0]?.step_key}`;
  expect((await ask('POST', `${step}/approve`, {})).status).toBe(200);
});

test('a batch processes one company at a time and reports those that are not ready', async () => {
  const { service, read, waitingForFirstMail } = client();
  const chosen = (await waitingForFirstMail()).slice(0, 2).map(({ company_basic_id }) => company_basic_id);
  const accepted = await read('POST', '/agents/21/outreach-pool/batch', {
    action: 'approve',
    company_basic_ids: [...chosen, 104],
  });
  expect(accepted.data).toMatchObject({ status: 'running', total: 3, succeeded: 0 });
  const states = async () => {
    const { data } = await read('GET', '/agents/21/outreach-pool/batch');
    return data.batches[0].items.map(({ item_status }: { item_status: string }) => item_status);
  };
  service.clock.advance(SECOND);
  expect(await states()).toEqual(['succeeded', 'running', 'queued']);
  service.clock.advance(2 * SECOND);
  expect(await states()).toEqual(['succeeded', 'succeeded', 'not_ready']);
});

test('a search for new companies creates one review; its companies can be confirmed one by one', async () => {
  const { service, read, pool } = client();
  await read('POST', '/agents/24/reviews/generate', {});
  service.clock.advance(9 * SECOND);
  const { data } = await read('GET', '/agents/24/reviews/generate/status');
  expect(data.status).toBe('done');
  const proposed = await pool('', 24);
  expect(proposed).toHaveLength(data.recommended_count);
  const [first] = proposed as [Member];
  const review = first.reviews[0]?.id;
  await read('POST', `/agents/24/reviews/${review}/confirm`, { company_basic_ids: [first.company_basic_id] });
  expect((await pool('', 24)).map(({ reviews }) => reviews.length)).toEqual([
    0,
    ...proposed.slice(1).map(() => 1),
  ]);
});

test("a pending mail goes to the contact's current address", async () => {
  const { ask, read, member, waitingForFirstMail } = client();
  const [{ company_basic_id, plan }] = (await waitingForFirstMail()) as [Member];
  const path = `/prospect/companies/${company_basic_id}`;
  const [reader, ...others] = (await read('GET', path)).data.key_contact;
  const key_contact = [{ ...reader, email: 'corrected@buyer.example' }, ...others];
  await ask('PATCH', path, { fields: { key_contact } });
  await ask('POST', `/mission/workflows/${plan.workflow_id}/steps/${plan.steps[0]?.step_key}/approve`, {
    send_immediately: true,
  });
  expect((await member(company_basic_id)).plan.all_steps[0]?.status).toBe('COMPLETED');
  const { items } = (await read('GET', `/outreach/email-records?company_basic_id=${company_basic_id}`)).data;
  expect(items).toMatchObject([{ contact_email: 'corrected@buyer.example' }]);
});
