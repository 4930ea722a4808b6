import type { Account } from '../account/records';
import { accountOf, accounts, ORGANIZATION } from '../account/seed';
import { created, Refusal } from '../core/answers';
import type { Call } from '../core/call';
import { pageOf } from '../core/resource';
import { routes } from '../core/router';
import { quotaOf } from '../credit/ledger';

/** The code that lets anybody join the seed organisation. */
const INVITE_CODE = 'LANCE8';

/** The caller's organisation, when the path names it. */
function organization(call: Call): number {
  const { org_id, org_status } = accountOf(call.world, call.me);
  if (!org_id || String(org_id) !== call.params['org'] || !org_status) throw new Refusal(404, '企业不存在');
  return org_id;
}

const member = (call: Call, account: Account) => ({
  organization_user_id: 700 + call.world.get(accounts).indexOf(account),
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
  on.get('/organization/:org', (call) => ({ id: organization(call), name: ORGANIZATION.name }));
  on.get('/organization/:org/users', (call) => {
    const org = organization(call);
    const [keyword, role, status] = ['keyword', 'user_role', 'status'].map((name) => call.query.get(name));
    const members = call.world
      .get(accounts)
      .filter((account) => account.org_id === org)
      .map((account) => member(call, account))
      .filter(
        (one) =>
          (!keyword ||
            [one.nickname, one.username, one.email, one.phone].some((text) => text.includes(keyword))) &&
          (!role || one.user_role === role) &&
          (!status || one.status === status),
      );
    return pageOf(call, members);
  });
  on.post('/organization/:org/user/invitation', (call) => {
    const id = organization(call);
    const account = accountOf(call.world, call.me);
    if (account.org_status !== 'pending') throw new Refusal(409, '邀请已处理');
    if (call.text('action') === 'accept') account.org_status = 'active';
    else Object.assign(account, { org_id: null, org_name: null, org_role: null, org_status: null });
    return { id };
  });
  on.post('/organization/join-by-invite', (call) => {
    const code = call.text('code').toUpperCase();
    if (!code) throw new Refusal(400, '请输入邀请码');
    if (code !== INVITE_CODE) throw new Refusal(404, '邀请码不存在或已过期');
    const account = accountOf(call.world, call.me);
    if (account.org_status === 'active') throw new Refusal(409, '你已加入企业，不能重复加入');
    const { id, name } = ORGANIZATION;
    Object.assign(account, { org_id: id, org_name: name, org_role: 'member', org_status: 'active' });
    return created({ id: call.world.nextId('membership'), organization_id: id, organization_name: name });
  });
});
