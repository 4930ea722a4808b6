import { expect, test } from 'vitest';
import { ACCOUNTS, type AccountName } from '../account/seed';
import { requestAs } from '../ask';
import { createService } from '../core/service';
import { putObject } from '../storage/seed';

const { user_id } = ACCOUNTS.quota;
const MANAGING: [method: string, path: string, body?: object][] = [
  ['POST', '/user', { email: 'someone@buyer.example' }],
  ['PATCH', `/user/${user_id}/quota`, { quota_enabled: true, quota_points: 10 }],
  ['DELETE', `/user/${user_id}`],
  ['POST', '/transfer-super-admin', { new_super_admin_user_id: user_id }],
  ['GET', '/points/details'],
  ['GET', '/points/details/export'],
];

test.each(MANAGING)('%s %s is for administrators of this organisation', async (method, path, body) => {
  const service = createService();
  const status = async (name: AccountName) =>
    (await requestAs(service, name)(method, `/organization/501${path}`, body)).status;
  expect(await status('quota')).toBe(403);
  expect(await status('invited')).toBe(403);
  expect(await status('complete')).toBe(404);
  expect(await status('admin')).toBeLessThan(300);
});

test('only administrators of the organisation can read reports of its members', async () => {
  const service = createService();
  const key = `reports/${user_id}/check.md`;
  putObject(service.world, `files/${key}`, new TextEncoder().encode('# Jardin Clair'), 'text/markdown');
  const status = async (name: AccountName) =>
    (await requestAs(service, name)('GET', `/background-check/reports/content?key=${key}`)).status;
  expect([await status('quota'), await status('admin'), await status('complete')]).toEqual([200, 200, 404]);
});

test('an invitation by phone finds the account, and can be repeated after it was declined', async () => {
  const service = createService();
  const [admin, newcomer] = [requestAs(service, 'admin'), requestAs(service, 'newcomer')];
  const invite = () => admin('POST', '/organization/501/user', { phone: `86${ACCOUNTS.newcomer.address}` });
  const mine = async () => (await newcomer('GET', `/user-info/${ACCOUNTS.newcomer.user_id}`)).json();

  expect((await invite()).status).toBe(201);
  expect((await invite()).status).toBe(400);
  expect(await mine()).toMatchObject({ org_id: 501, org_status: 'pending', org_role: 'member' });
  await newcomer('POST', '/organization/501/user/invitation', { action: 'reject' });
  expect(await mine()).toMatchObject({ org_id: null, org_status: null });
  expect((await newcomer('GET', '/organization/501/users')).status).toBe(404);
  expect((await invite()).status).toBe(201);
});
