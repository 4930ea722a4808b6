import { expect, it } from 'vitest';
import { accounts } from '../../../service/account/seed';
import { testService } from '../../../service/testing';
import { getPointsFlows } from '@/credit/ledger/api';
import {
  inviteOrganizationUser,
  readOrganizationUsers,
  removeOrganizationUser,
  updateOrganizationUserQuota,
} from './api';
import { listOrganizationPointsDetails } from './points/api';
import { getSharingGroups } from './sharing/api';

const service = testService({ as: 'admin' });

it('reads members with a user id, and ledger entries with an id or a number', async () => {
  const members = [{ user_id: 'u-1', nickname: '程砚', status: 'active' }];
  const items = [...members, { nickname: '无名' }];
  service.faults.add({ path: '/organization/:org/users', body: { items, total: 2 } });
  expect((await readOrganizationUsers(501, { page_size: 20 })).data).toEqual(members);
  const entries = [
    { id: 'b7c1-04', points_change: -5 },
    { flow_no: 'LC7', points_change: 9 },
  ];
  service.faults.add({ path: '/organization/:org/points/details', body: { items: entries, total: 2 } });
  const ledger = await listOrganizationPointsDetails(501, { page: 1, page_size: 20 });
  expect(ledger.data).toEqual({ items: entries, total: 2 });
});

it.each([
  ['the user has lost the organisation himself', 404],
  ['it is unknown', 400],
])('does not report a member as removed if %s', async (_, status) => {
  service.faults.add({ path: '/organization/501/user/*', method: 'DELETE', offline: true });
  service.faults.add({ path: '/organization/*', status });
  expect(await removeOrganizationUser(501, 'u-colleague-1')).toMatchObject({ error: expect.any(String) });
});

it.each([
  ['saved if only the response was lost', { afterwards: true }, { data: { quota_points: 1900 } }],
  ['failed if the service has not received it', {}, { error: expect.any(String) }],
])('reports a quota as %s', async (_, fault, result) => {
  service.faults.add({ path: '/organization/501/user/*', method: 'PATCH', offline: true, ...fault });
  expect(await updateOrganizationUserQuota(501, 'u-colleague-1', 1900)).toMatchObject(result);
});

it('does not take the invitation of somebody else for one that was lost', async () => {
  const invite = 'POST /organization/501/user';
  service.faults.add({ path: '/organization/501/user', method: 'POST', offline: true });
  const send = service.hold(invite);
  const inviting = inviteOrganizationUser(501, { email: 'na@lance.example' });
  await expect.poll(() => service.sent('GET /organization/501/users').length).toBeGreaterThan(0);
  const known = service.world.get(accounts);
  const pending = known.find(({ org_status }) => org_status === 'pending')!;
  known.push({ ...pending, user_id: 'u-anna', email: 'anna@lance.example' });
  send();
  expect(await inviting).toMatchObject({ error: expect.any(String) });
});

it('reads a missing list as empty if the total is 0', async () => {
  service.faults.add({ path: '/sharing/batch', body: { groups: null, total: 0 } });
  expect((await getSharingGroups()).data).toEqual([]);
  service.faults.add({ path: '/users/:id/points/flows', body: { data: { items: null }, total: 0 } });
  expect((await getPointsFlows('u-admin')).data).toEqual({ items: [], total: 0 });
});
