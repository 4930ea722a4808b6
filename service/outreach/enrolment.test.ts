import { expect, test } from 'vitest';
import { ACCOUNTS } from '../account/seed';
import { requestAs } from '../ask';
import { SECOND } from '../core/clock';
import { createService } from '../core/service';
import { companiesOf } from '../prospects/seed';
import { agents } from '../agents/seed';
import { LAMPS } from '../trade/trade';
import { writeSteps } from './pool/write-plan';

interface Member {
  company_basic_id: number;
  pool_status: string;
  plan: { daily_digest: object; steps: object[]; all_steps: object[] } | null;
}

test('companies join a pool, are started once, and have a plan ten seconds later', async () => {
  const service = createService();
  const ask = requestAs(service, 'complete');
  const read = async (method: string, path: string, body?: unknown) => (await ask(method, path, body)).json();
  const all = companiesOf(service.world, ACCOUNTS.complete.user_id);
  const available = all.find(
    (company) =>
      company.sea_group_id && !company.outreach_agent_id && company.key_contact[0]?.email.includes('@'),
  );
  const group = available?.sea_group_id;
  const inOtherPool = all.find((company) => company.outreach_agent_id === 22);
  const unreachable = all.find((company) => !company.key_contact.length && !company.deleted_at);
  Object.assign(unreachable!, { email_addresses: [] });
  const company_basic_ids = [available?.id, inOtherPool?.id, unreachable?.id];

  const { data: rows } = await read('POST', '/agents/21/outreach-pool/members', {
    company_basic_ids,
    move_policy: 'reject',
  });
  expect(rows).toEqual([
    { company_basic_id: available?.id, action: 'added' },
    { company_basic_id: inOtherPool?.id, action: 'rejected', detail: 'in_other_pool' },
    { company_basic_id: unreachable?.id, action: 'rejected', detail: 'no_key_contact' },
  ]);

  expect(available?.sea_group_id).toBe(group);

  const start = () => ask('POST', '/mission/workflows/batch', { agent_id: 21, company_basic_ids });
  const started = await start();
  expect(started.status).toBe(207);
  expect((await started.json()).items.map(({ ok }: { ok: boolean }) => ok)).toEqual([true, false, false]);

  const member = async (): Promise<Member> => {
    const { data } = await read('GET', '/agents/21/outreach-pool?page_size=200');
    return data.items.find((item: Member) => item.company_basic_id === available?.id);
  };
  expect(await member()).toMatchObject({ pool_status: 'pending_outreach', plan: null });
  service.clock.advance(7 * SECOND);
  expect((await member()).plan).toMatchObject({ daily_digest: {}, all_steps: [] });
  service.clock.advance(4 * SECOND);
  const planned = await member();
  expect(planned.pool_status).toBe('pending_approval');
  expect(planned.plan?.steps.length).toBeGreaterThan(0);
  await start();
  expect(await member()).toEqual(planned);

  await read('DELETE', '/agents/21/outreach-pool/members', { company_basic_ids: [available?.id] });
  expect(await member()).toBeUndefined();
});

test('an assistant with templates writes only these mails, filled in for the customer', () => {
  const { world } = createService();
  const agent = world.get(agents).find(({ id }) => id === 21)!;
  const company = companiesOf(world, ACCOUNTS.complete.user_id).find(
    ({ key_contact }) => key_contact.length,
  )!;
  company.display_name = 'Rot & Weiß';
  const source_template = 'Subject: For {company_name}\n\n<p>Dear {name} of {company_name}</p>';
  const email = { email_designer: { authoring_mode: 'template', steps: [{ source_template }] } };
  const steps = writeSteps(
    { id: 1 },
    { ...agent, prompt_slots: { email } },
    company,
    world.clock.now(),
    LAMPS,
  );
  const first = steps[0]!;
  expect(steps.every(({ sequence_no }) => sequence_no === 1)).toBe(true);
  expect(first.subject).toBe('For Rot & Weiß');
  expect(first.full_text).toContain(`<p>Dear ${first.contact_name.split(' ')[0]} of Rot &#38; Weiß</p>`);
});
