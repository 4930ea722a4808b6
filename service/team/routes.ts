import { NO_ORGANIZATION, type Account } from '../account/records';
import { accountOf, accounts, ORGANIZATION } from '../account/seed';
import { addressOf, findByAddress, register } from '../account/sign-in';
import { createdResponse, HttpError, pageOf, routes, type Call } from '../core';
import { quotaOf } from '../credit/ledger';
import { checkSeats, managedOrganization, memberOr404, membersOf, organizationOf } from './organization';
import { quotas } from './seed';

/** The code for joining the seed organisation. */
const INVITE_CODE = 'LANCE8';

const membershipId = (call: Call, account: Account): number =>
  700 + call.world.get(accounts).indexOf(account);

const toBody = (call: Call, account: Account) => ({
  organization_user_id: membershipId(call, account),
  user_id: account.user_id,
  nickname: account.nickname,
  username: account.username,
  email: account.email,
  phone: account.phone,
  user_role: account.org_role,
  status: account.org_status,
  quota: quotaOf(call.world, account.user_id),
  created_at: account.created_at,
});

export default routes((on) => {
  on.get('/organization/:org', (call) => ({ id: organizationOf(call), name: ORGANIZATION.name }));
  on.get('/organization/:org/users', (call) => {
    const [keyword, role, status] = ['keyword', 'user_role', 'status'].map((name) => call.query.get(name));
    const members = membersOf(call.world, organizationOf(call))
      .map((account) => toBody(call, account))
      .filter(
        (one) =>
          (!keyword ||
            [one.nickname, one.username, one.email, one.phone].some((text) => text.includes(keyword))) &&
          (!role || one.user_role === role) &&
          (!status || one.status === status),
      );
    return pageOf(call, members);
  });
  on.get('/organization/:org/user/:user', (call) =>
    toBody(call, memberOr404(call, organizationOf(call), call.params['user'])),
  );

  on.post('/organization/:org/user', (call) => {
    const id = managedOrganization(call);
    const address = addressOf(call);
    // Phone numbers arrive with the country code but without "+", so `addressOf` has added the code again.
    if (address.type === 'phone') address.value = address.value.replace(/^\+86(?=86\d{11}$)/, '+');
    const existingAccount = findByAddress(call.world, address);
    if (existingAccount && existingAccount.org_status !== null && existingAccount.org_status !== 'rejected')
      throw new HttpError(
        400,
        existingAccount.org_status === 'pending' ? '已邀请过该成员' : '该成员已在团队中',
      );
    checkSeats(call, id);
    const invited = existingAccount ?? register(call.world, { [address.type]: address.value });
    const org_role = call.text('user_role') === 'admin' ? 'admin' : 'member';
    Object.assign(invited, { org_id: id, org_name: ORGANIZATION.name, org_role, org_status: 'pending' });
    return createdResponse({ id: membershipId(call, invited) });
  });
  on.delete('/organization/:org/user/:user', (call) => {
    const member = memberOr404(call, managedOrganization(call), call.params['user']);
    if (member.org_role === 'super_admin') throw new HttpError(400, '不能移除超级管理员');
    const id = membershipId(call, member);
    Object.assign(member, NO_ORGANIZATION);
    delete call.world.get(quotas)[member.user_id];
    return { id };
  });
  on.patch('/organization/:org/user/:user/quota', (call) => {
    const { user_id } = memberOr404(call, managedOrganization(call), call.params['user']);
    const quota_enabled = call.flag('quota_enabled');
    const quota_points = quota_enabled ? call.number('quota_points', 0) : null;
    if (quota_points !== null && (!Number.isInteger(quota_points) || quota_points <= 0))
      throw new HttpError(400, '请输入大于 0 的整数配额');
    call.world.get(quotas)[user_id] = { quota_enabled, quota_points };
    return quotaOf(call.world, user_id);
  });
  on.post('/organization/:org/transfer-super-admin', (call) => {
    const id = managedOrganization(call);
    const current = accountOf(call.world, call.me);
    if (current.org_role !== 'super_admin') throw new HttpError(403, '只有超级管理员可以移交权限');
    const next = memberOr404(call, id, call.text('new_super_admin_user_id'));
    if (next.org_status !== 'active') throw new HttpError(400, '该成员尚未激活');
    current.org_role = 'member';
    next.org_role = 'super_admin';
    return { new_super_admin_user_id: next.user_id };
  });

  on.post('/organization/:org/user/invitation', (call) => {
    const id = organizationOf(call);
    const account = accountOf(call.world, call.me);
    if (account.org_status !== 'pending') throw new HttpError(409, '邀请已处理');
    account.org_status = call.text('action') === 'accept' ? 'active' : 'rejected';
    return { id };
  });
  on.post('/organization/join-by-invite', (call) => {
    const code = call.text('code').toUpperCase();
    if (!code) throw new HttpError(400, '请输入邀请码');
    if (code !== INVITE_CODE) throw new HttpError(404, '邀请码不存在或已过期');
    const account = accountOf(call.world, call.me);
    if (account.org_status === 'active') throw new HttpError(409, '你已加入企业，不能重复加入');
    const { id, name } = ORGANIZATION;
    if (account.org_status !== 'pending') checkSeats(call, id);
    Object.assign(account, { org_id: id, org_name: name, org_role: 'member', org_status: 'active' });
    return createdResponse({
      id: call.world.nextId('membership'),
      organization_id: id,
      organization_name: name,
    });
  });
});
