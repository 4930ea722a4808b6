import { beforeEach, expect, it, vi } from 'vitest';
import type { ApiResult } from '@/core/http';
import { ACCOUNTS } from '../../../../../service/account/seed';
import { balanceOf, bookPoints } from '../../../../../service/credit/ledger';
import { testService } from '../../../../../service/testing';
import type { ProspectCompany } from '../company';
import { normalizeCompanyKeyContactList } from '../key-contact';
import * as companies from './companies';
import * as contacts from './contacts';
import * as groups from './sea-groups';
import * as tags from './tags';
import { exportProspectCompanies } from './export';

const service = testService({ as: 'complete' });
beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue());

async function dataOrThrow<Data>(answer: Promise<ApiResult<Data>>): Promise<Data> {
  const { data, error } = await answer;
  expect(error).toBeUndefined();
  return data as Data;
}
const points = () => balanceOf(service.world, ACCOUNTS.complete.user_id);
const company = (id: number) => dataOrThrow(companies.getProspectCompanyDetail(id));
const total = async (scope: companies.ProspectListScope) =>
  (await dataOrThrow(companies.getProspectCompaniesPage({ ...scope, page: 1, page_size: 1 }))).total ?? 0;

it('moves companies to the recycle bin and back; keeps one with outreach in progress', async () => {
  const before = await total({});
  const { companies: inPool } = await dataOrThrow(
    companies.getProspectCompaniesPage({ page: 1, page_size: 50, outreach_agent_id: 21 }),
  );
  const ids = [9001, 9002, ...inPool.map(({ id }) => id)];
  const { updated_ids, failed_count } = await dataOrThrow(companies.updateProspectLifecycle('trash', ids));
  expect(updated_ids).toContain(9001);
  expect(failed_count).toBeGreaterThan(0);
  expect(updated_ids.length + failed_count).toBe(ids.length);
  expect(await total({})).toBe(before - updated_ids.length);
  expect((await dataOrThrow(companies.updateProspectLifecycle('restore', updated_ids))).failed_count).toBe(0);
  expect(await total({})).toBe(before);
  expect(await companies.updateProspectLifecycle('trash', [])).toMatchObject({ error: '请选择潜客' });
});

it('counts the companies that were not trashed if the service returns only the others', async () => {
  service.faults.add({ path: '/prospect/companies/batch/trash', body: { data: { updated_ids: [9001] } } });
  const result = await dataOrThrow(companies.updateProspectLifecycle('trash', [9001, 9002, 9003]));
  expect(result).toEqual({ updated_ids: [9001], updated_count: 1, failed_count: 2 });
});

it('creates, renames, assigns and deletes tags; the company reflects each change', async () => {
  const { id } = await dataOrThrow(tags.createProspectTag({ name: '广交会', sort_order: 9 }));
  const change = { company_basic_ids: [9001, 9002], company_tag_ids: [id] };
  await dataOrThrow(companies.replaceProspectCompanyTags(9001, { company_tag_ids: [id, 1] }));
  expect(await dataOrThrow(companies.batchBindProspectCompanyTags(change))).toEqual({ created_count: 1 });
  await dataOrThrow(tags.updateProspectTag(id, { name: '春季广交会', sort_order: 9 }));
  expect((await company(9001)).tags?.map(({ name }) => name)).toEqual(['已询价', '春季广交会']);
  expect((await tags.createProspectTag({ name: '春季广交会', sort_order: 1 })).error).toBe('标签名称已存在');
  expect((await tags.deleteProspectTag(id)).error).toBeUndefined();
  expect((await company(9001)).tags?.map(({ name }) => name)).toEqual(['已询价']);
  const filter = { name: '波兰', sort_order: 1, filter_criteria: { country_codes: ['pl'] } };
  const saved = await dataOrThrow(tags.createQuickFilterTag(filter));
  await dataOrThrow(tags.updateQuickFilterTag(saved.id, { ...filter, filter_criteria: { tag_ids: [1] } }));
  const listed = await dataOrThrow(tags.getProspectTags());
  expect(listed.find((tag) => tag.id === saved.id)).toMatchObject({ filter_criteria: { tag_ids: [1] } });
  expect(listed.some((tag) => tag.id === id)).toBe(false);
});

it('keeps a company in one group at a time; group counts match the lists', async () => {
  const made = await dataOrThrow(groups.createProspectSeaGroup(' 南美 '));
  expect((await groups.createProspectSeaGroup('南美')).error).toBe('分组名称已存在');
  await dataOrThrow(groups.addProspectSeaGroupMembers(made.id, [9001]));
  await dataOrThrow(groups.addProspectSeaGroupMembers(1, [9002]));
  const result = await dataOrThrow(groups.addProspectSeaGroupMembers(made.id, [9001, 9002, 9003]));
  expect(result).toMatchObject({ added: 2, moved: 1, skipped: 1, sea_group: { member_count: 3 } });
  await dataOrThrow(groups.removeProspectSeaGroupMembers(made.id, [9003]));
  await dataOrThrow(companies.updateProspectLifecycle('trash', [9002]));
  const listed = await dataOrThrow(groups.listProspectSeaGroups());
  for (const { id, member_count } of listed) expect(await total({ sea_group_id: id })).toBe(member_count);
  await dataOrThrow(groups.updateProspectSeaGroup(made.id, { name: '拉美' }));
  expect((await company(9001)).sea_groups).toMatchObject([{ name: '拉美' }]);
});

it('changes only the fields that were sent; names the invalid fields', async () => {
  const before = await company(9001);
  const [person] = before.key_contact ?? [];
  const key_contact = [{ contact_uid: person?.contact_uid, name: 'Ada', email: 'ada@silverlake.example' }];
  const after = await dataOrThrow<ProspectCompany>(
    companies.updateProspectCompany(9001, { phone: '', key_contact }, () => false),
  );
  const { updated_at: _then, ...rest } = before;
  expect(after).toMatchObject({ ...rest, phone: '', key_contact: [{ person_id: person?.person_id }] });
  expect(after.key_contact).toMatchObject([
    { name: 'Ada', phone: person?.phone, whatsapp_status: 'valid', email_status: 'unknown' },
  ]);
  const invalid = { display_name: ' ', email_addresses: ['a@b'] };
  const refused = await companies.updateProspectCompany(9001, invalid, () => false);
  expect(refused.fieldErrors).toEqual({
    display_name: '请填写公司名称',
    'email_addresses.0': '邮箱格式不对',
  });
  service.faults.add({ path: '/*', offline: true });
  const lost = await companies.updateProspectCompany(9001, { phone: '1' }, () => false);
  expect(lost).toMatchObject({ status: 0, error: '网络错误，请稍后重试' });
});

const FINDABLE = 9021;
it('charges for an address only when one is found, for a number only once', async () => {
  const { key_contact = [] } = await company(FINDABLE);
  const [first, second, third, fourth] = (key_contact ?? []).map(({ name }) => ({ name: name ?? '' }));
  const start = points();
  const found = await dataOrThrow(contacts.unlockProspectContact(FINDABLE, first as { name: string }));
  expect(found.key_contact?.[0]).toMatchObject({ email_status: 'valid' });
  expect((await contacts.unlockProspectContact(FINDABLE, third as { name: string })).status).toBe(404);
  expect((await company(FINDABLE)).key_contact?.[2]?.has_email).toBe(false);
  await dataOrThrow(contacts.verifyProspectContactEmail(FINDABLE, { ...first, name: 'Alex Morgan 5' }));
  expect(points()).toBe(start - 11);

  const { status, request_id } = await dataOrThrow(
    contacts.revealProspectContactPhone(FINDABLE, { ...first }),
  );
  expect(status).toBe('pending');
  expect(await dataOrThrow(contacts.revealProspectContactPhone(FINDABLE, { ...first }))).toMatchObject({
    request_id,
  });
  service.clock.advance(10_000);
  const ask = () =>
    dataOrThrow(contacts.revealProspectContactPhone(FINDABLE, { ...first, requestId: request_id }));
  expect(await ask()).toEqual({ status: 'ready', charged: true, points_charged: 50 });
  expect(await ask()).toEqual({ status: 'ready', charged: false, points_charged: 0 });
  expect(points()).toBe(start - 61);
  expect(await contacts.revealProspectContactPhone(FINDABLE, { ...second })).toMatchObject({
    errorCode: 50024,
  });

  const registered = async (who = {}) => (await contacts.checkProspectContactWhatsapp(FINDABLE, who)).data;
  expect([await registered(first), await registered(third), await registered(fourth)]).toEqual(
    [true, false, null].map((has_whatsapp) => ({ has_whatsapp })),
  );
  expect(await contacts.checkProspectContactWhatsapp(FINDABLE, { ...second })).toMatchObject({
    errorCode: 50023,
  });
});

it('verifies a contact that has only an address', async () => {
  const added = { key_contact: [{ email: 'einkauf@nordlicht.example' }] };
  const { key_contact } = await dataOrThrow<ProspectCompany>(
    companies.updateProspectCompany(9002, added, () => false),
  );
  const [buyer] = normalizeCompanyKeyContactList(key_contact);
  await dataOrThrow(contacts.verifyProspectContactEmail(9002, buyer ?? { name: '' }));
});

it('neither reveals a number nor charges if the points do not suffice', async () => {
  const spent = { user_id: ACCOUNTS.complete.user_id, operation: '客户挖掘' } as const;
  bookPoints(service.world, { ...spent, points: 20 - points() });
  const refused = await contacts.revealProspectContactPhone(9008, { name: 'Alex Morgan 100' });
  expect(refused).toMatchObject({ status: 402, errorCode: 40001 });
  expect(points()).toBe(20);
});

it('exports a workbook with a Chinese name', async () => {
  const { data, contentType, filename } = await dataOrThrow(exportProspectCompanies([9001, 9002]));
  expect(new TextDecoder().decode(data.slice(0, 2))).toBe('PK');
  expect(contentType).toContain('spreadsheetml');
  expect(filename).toMatch(/^潜客列表-.*\.xlsx$/);
  expect(await exportProspectCompanies([1])).toMatchObject({ error: '没有可以导出的潜客' });
});
