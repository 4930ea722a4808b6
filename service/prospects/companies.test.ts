import { expect, test } from 'vitest';
import type { AccountName } from '../account/seed';
import { requestAs } from '../ask';
import { createService } from '../core/service';
import { readTables } from './import/tables';

type Company = Record<string, unknown> & { id: number; display_name: string; created_at: string | null };

function client(name: AccountName, service = createService()) {
  const ask = requestAs(service, name);
  return async (path: string): Promise<{ data: Company[]; total: number; page_size: number }> =>
    (await ask('GET', `/prospect/companies${path}`)).json();
}

test('ten thousand companies are paged without overlaps or gaps', async () => {
  const read = client('many');
  const { total, page_size } = await read('?page=1&page_size=5000');
  expect([total, page_size]).toEqual([10_000, 200]);
  const pages = await Promise.all(
    Array.from({ length: total / page_size }, (_, page) => read(`?page=${page + 1}&page_size=${page_size}`)),
  );
  const all = pages.flatMap(({ data }) => data);
  expect(new Set(all.map(({ id }) => id)).size).toBe(total);
  expect(new Set(all.map(({ display_name }) => display_name)).size).toBe(total);
  expect(all.map(({ created_at }) => created_at)).toEqual(
    all.map(({ created_at }) => created_at).toSorted((a, b) => String(b).localeCompare(String(a))),
  );
});

test("a company's state is complete in every response; its round appears only in the requested list", async () => {
  const read = client('complete');
  const { data } = await read('?lifecycle=all&page_size=200');
  expect(new Set(data.map(({ domain }) => domain)).size).toBe(data.length);
  const state = ['tags', 'sea_groups', 'outreach_agent', 'outreach_return', 'priority', 'key_contact'];
  const flags = ['company_empty', 'is_read', 'is_deleted', 'has_background_check'];
  for (const company of data) {
    for (const field of [...state, ...flags]) expect(company[field], field).toBeDefined();
    expect(company).not.toHaveProperty('is_latest_acquisition_round');
    expect(company).not.toHaveProperty('trade_record');
  }
  const { data: round } = await read('?chat_card_id=103&page_size=200');
  expect(round.filter((company) => company['is_latest_acquisition_round'] === false)).toHaveLength(25);
});

const contactsOf = (company: Company) => company['key_contact'] as { name: string; email: string }[];
test('the export has one row per company with all its contacts', async () => {
  const service = createService();
  const { data } = await client('complete', service)('?page_size=200');
  expect(data.some((company) => contactsOf(company).length > 1)).toBe(true);
  const ids = data.map(({ id }) => id).join();
  const file = await requestAs(service, 'complete')(
    'GET',
    `/prospect/companies/export?company_basic_ids=${ids}`,
  );
  const [rows = []] = readTables('all.xlsx', new Uint8Array(await file.arrayBuffer()));
  expect(rows).toHaveLength(data.length + 1);
  for (const [index, company] of data.entries())
    expect(rows[index + 1]).toEqual(
      expect.arrayContaining(contactsOf(company).flatMap(({ name, email }) => [name, email])),
    );
});

test.each([
  ['complete', 'lifecycle=trash', (company: Company) => company['deleted_at'] !== null],
  ['complete', 'q=波兰', (company: Company) => company['country_code'] === 'PL'],
  ['complete', 'q=展会认识', (company: Company) => JSON.stringify(company['tags']).includes('展会认识')],
  [
    'complete',
    'sea_group_id=2',
    (company: Company) => JSON.stringify(company['sea_groups']).includes('"id":2'),
  ],
  ['admin', 'specific_user_id=u-quota', (company: Company) => company['user_id'] === 'u-quota'],
] as const)('%s gets only matching companies for %s', async (name, query, matches) => {
  const read = client(name);
  const { data, total } = await read(`?page_size=200&${query}`);
  expect(total).toBeGreaterThan(0);
  expect(data.filter((company) => !matches(company))).toEqual([]);
});

test('companies of other users and a colleague’s recycle bin are hidden', async () => {
  const service = createService();
  const { data } = await client('complete', service)('?page_size=1');
  expect((await requestAs(service, 'admin')('GET', `/prospect/companies/${data[0]?.id}`)).status).toBe(404);
  expect((await client('quota', service)('?specific_user_id=u-admin')).total).toBe(0);
});

test('a company lists the chats about it, with their report, analysis and mail', async () => {
  const ask = requestAs(createService(), 'complete');
  const { data } = (await (await ask('GET', '/prospect/companies/205')).json()) as {
    data: {
      chats: {
        files: object[];
        additional_info: { blocks?: object[]; outreach_email?: { body: string; body_zh: string } } | null;
      }[];
    };
  };
  const facts = data.chats.map(({ files, additional_info: info }) => [
    files.length,
    info?.blocks?.length ?? 0,
    Boolean(info?.outreach_email),
  ]);
  expect(facts).toEqual([
    [1, 2, false],
    [0, 0, true],
    [0, 2, false],
  ]);
  const mail = data.chats[1]?.additional_info?.outreach_email;
  expect(mail?.body).toContain('We supply LED luminaires');
  expect(mail?.body_zh).toContain('我们供应灯具');
  expect(mail?.body_zh).not.toContain('不翻译');
});
