import { expect, test } from 'vitest';
import { isUserReadableText } from '@/core/errors';
import { ACCOUNTS } from '../account/seed';
import { agents } from '../agents/seed';
import { requestAs } from '../ask';
import { MINUTE, SECOND } from '../core/clock';
import { createService } from '../core/service';
import { inventCompany } from '../prospects/invent';
import { findMarkets } from '../prospects/markets';
import type { ProspectCompany } from '../prospects/records';
import { companies as allCompanies } from '../prospects/seed';
import { newGoods } from '../trade/goods';
import { storeDetails } from '../trade/trade';
import { members } from './pool/members';
import { DETAILS_MISSING, reviewsOf } from './pool/reviews';
import { targetProfileOf } from './pool/target-profile';
import { nextWorkTime } from './work-hours';

test.each([
  ['在德国、波兰经营灯具的进口商', ['DE', 'PL', '']],
  ['欧洲的批发商', ['DE', 'PL', '']],
  ['有采购负责人的批发商', ['DE', 'PL', 'US', '']],
])('the target profile "%s" fits %j', (target_profile_description, expected) => {
  const fits = targetProfileOf({ prompt_slots: { prospect: { target_profile_description } } });
  expect(['DE', 'PL', 'US', ''].filter((country_code) => fits({ country_code }))).toEqual(expected);
});

test('an assistant writes only to its target profile, reports all mails in one notice, and its replies reach the mailbox', async () => {
  const service = createService();
  const ask = requestAs(service, 'complete');
  const read = async (method: string, path: string, body?: unknown) => (await ask(method, path, body)).json();
  const mailbox = { email_address: 'new@lanche.example', imap_password: 'code' };
  const hosts = { imap_host: 'imap.lanche.example', smtp_host: 'smtp.lanche.example' };
  await ask('POST', '/email-imap/accounts/connect', { ...mailbox, ...hosts });
  const { accounts } = await read('GET', '/email-imap/accounts');
  const email_account_id = accounts.at(-1).id;

  const target_profile_description = '意大利的灯具批发商';
  const schedule = { email_account_id, workdays: [0, 1, 2, 3, 4, 5, 6], work_hours: '00:00-00:00' };
  const { data: job } = await read('POST', '/outreach/agents/quick-start', {
    name: 'Nina',
    target_profile_description,
    pool_capacity: 4,
    prompt_slots: { prospect: { target_profile_description }, schedule },
  });
  service.clock.advance(6 * SECOND);
  const { data: created } = await read('GET', `/outreach/agents/quick-start/${job.job_id}`);
  const pool = async () => (await read('GET', `/agents/${created.agent_id}/outreach-pool`)).data.items;
  expect((await pool()).map(({ country_code }: ProspectCompany) => country_code)).toEqual(
    Array(4).fill('IT'),
  );

  const notices = async () =>
    (await read('GET', '/inbox/messages?page_size=100')).data.items.filter(
      ({ agent_id, event_key }: Record<string, unknown>) =>
        agent_id === created.agent_id && event_key === 'step_approval',
    );
  for (let company = 0; company < 4; company += 1) {
    service.clock.advance(5 * SECOND);
    await notices();
  }
  const plans = (await pool()).map(({ plan }: { plan: { steps: object[] } }) => plan.steps.length);
  const count = plans.reduce((sum: number, one: number) => sum + one, 0);
  expect(await notices()).toMatchObject([{ title: `有 ${count} 封开发信等待你确认`, is_read: false }]);
  await read('POST', `/agents/${created.agent_id}/outreach-pool/batch`, {
    action: 'approve',
    company_basic_ids: (await pool()).map(
      ({ company_basic_id }: { company_basic_id: number }) => company_basic_id,
    ),
    send_immediately: true,
  });
  service.clock.advance(5 * SECOND);
  await pool();
  expect(await notices()).toMatchObject([{ approval_state: 'approved', is_read: true }]);

  service.clock.advance(5 * MINUTE);
  const own = (await read('GET', '/email-account')).data.find(
    ({ email }: { email: string }) => email === mailbox.email_address,
  );
  const inbox = (await read('GET', `/email/messages?account_id=${own.id}&folder=INBOX`)).data;
  expect(inbox[0].subject).toMatch(/^Re: /);
});

test('no assistant is created if none of the customers fits, and the user learns why', async () => {
  const service = createService();
  const count = service.world.get(agents).length;
  const refused = await requestAs(service, 'complete')('POST', '/outreach/agents/quick-start', {
    name: 'Nina',
    target_profile_description: '批发商',
    prompt_slots: { prospect: { sea_group_ids: [-1] } },
  });
  const { message } = await refused.json();
  expect([refused.status, isUserReadableText(message)]).toEqual([400, true]);
  expect(service.world.get(agents)).toHaveLength(count);
});

test('a night shift rests from midnight of a day off, as the client shows it', () => {
  const schedule = { timezone: 'Asia/Shanghai', workdays: [1, 2, 3, 4, 5], work_hours: '22:00-06:00' };
  const agent = { prompt_slots: { schedule } } as unknown as Parameters<typeof nextWorkTime>[0];
  const at = (time: string) => {
    const date = Date.parse(`${time}+08:00`);
    return nextWorkTime(agent, date) === date;
  };
  // Friday evening, Saturday after midnight, Monday after midnight.
  expect(['2026-12-18T23:00', '2026-12-19T02:00', '2026-12-21T02:00'].map(at)).toEqual([true, false, true]);
});

test('a new user first names the goods; the mails offer them, with his own sentences, and end with the signature and its picture', async () => {
  const service = createService();
  const { world } = service;
  const ask = requestAs(service, 'newcomer');
  const { user_id } = ACCOUNTS.newcomer;
  const [market] = findMarkets('丹麦');
  // The last one was found in the tour.
  for (const [number, name] of ['鲜花饼', '鲜花饼', '鲜花饼', '无线耳机'].entries())
    world.get(allCompanies).push(
      inventCompany({
        id: world.nextId('company'),
        user_id,
        market: market!,
        goods: newGoods(name),
        number,
        time: world.time(),
      }),
    );
  const picture = '<img src="sigimg:public-resource/logo.png" width="120" />';
  const signature = `<table><tr><td>Mei Lin</td></tr><tr><td>Rose &amp; Sons</td></tr><tr><td>${picture}</td></tr></table>`;
  const email_designer = { steps: [{ content_points: ['讲清优势', 'MOQ is 1,000 pieces.'] }] };
  const start = () =>
    ask('POST', '/outreach/agents/quick-start', {
      name: 'Nina',
      target_profile_description: '丹麦的批发商',
      prompt_slots: { email: { signature, email_designer } },
    });
  const refused = await start();
  expect([refused.status, (await refused.json()).message]).toEqual([400, DETAILS_MISSING]);
  const customers = async () => {
    const { data } = await (await ask('GET', '/outreach/quick-start/readiness')).json();
    return data.eligible_prospect_count;
  };
  const before = await customers();
  storeDetails(world, user_id, { goods: '鲜花饼', english: 'flower cakes', company: '', sender: '' });
  expect(await customers()).toBe(before - 1);
  expect((await start()).status).toBe(200);
  for (let request = 0; request < 2; request += 1) {
    service.clock.advance(MINUTE);
    await ask('GET', '/outreach/quick-start/readiness');
  }
  const pool = world.get(members).filter(({ agent_id }) => agent_id > 10_000);
  const industries = pool.map(({ company_basic_id }) => world.byId(allCompanies, company_basic_id)?.industry);
  expect(industries).not.toContain('无线耳机进口与批发');
  const mails = pool.flatMap(({ plan }) => plan?.steps ?? []).filter(({ sequence_no }) => sequence_no === 1);
  expect(mails.length).toBeGreaterThan(0);
  for (const { subject, full_text } of mails) {
    expect(subject).toBe('Quick question about flower cakes');
    expect(full_text).toContain('<p>MOQ is 1,000 pieces.</p>');
    expect(full_text).toContain(`Mei Lin<br>Rose &#38; Sons</p>${picture}`);
    expect(full_text).not.toMatch(/\p{sc=Han}/u);
  }

  // Without goods, companies that are added later get no mails either.
  storeDetails(world, user_id, { goods: '', english: '', company: '', sender: '' });
  const member = pool[0]!;
  member.plan = null;
  await ask('GET', '/outreach/quick-start/readiness');
  expect([member.plan, reviewsOf(world, member)[0]?.summary]).toEqual([null, DETAILS_MISSING]);
});

test('a mail preview is in English, whatever language its points are in', async () => {
  const ask = requestAs(createService(), 'complete');
  const content_points = ['点名客户在售的灯具', 'We can visit you in May.'];
  const response = await ask('POST', '/agents/linkedin_outreach/email-preview', { step: { content_points } });
  const { body_text } = (await response.json()).data;
  expect(body_text).not.toMatch(/\p{sc=Han}/u);
  expect(body_text).toContain('We can visit you in May.');
});
