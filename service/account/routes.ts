import { defineData, HOUR, HttpError, routes, type Call } from '../core';
import { openSession, sessions } from '../core/sessions';
import { membershipOf } from '../credit/membership';
import { visibleOrganization, type Account } from './records';
import { accountOf, accounts, mayManage, PASSWORD_EMAILS } from './seed';
import {
  addressOf,
  checkCode,
  deleteAccount,
  findByAddress,
  mergeAccounts,
  redeemWechatCode,
  register,
  createSessionBody,
} from './sign-in';

/** Codes that open a read-only view of an account: code → user id. */
const handoffs = defineData('handoffs', (): Record<string, string> => ({ 'view-complete': 'u-complete' }));

const userInfo = (call: Call, account: Account) => ({
  ...account,
  ...visibleOrganization(account),
  ...membershipOf(call.world, account.user_id),
});

function signInByWechat(call: Call) {
  const { world } = call;
  const { unionid, nickname } = redeemWechatCode(world, call.text('code'));
  const existingAccount = world.get(accounts).find((account) => account.wechat_unionid === unionid);
  return createSessionBody(
    world,
    existingAccount ?? register(world, { nickname, wechat_unionid: unionid, wechat_nickname: nickname }),
  );
}

export default routes((on) => {
  on.open.post('/auth/otp', (call) => {
    addressOf(call);
    return { success: true, website_signup_proof: crypto.randomUUID() };
  });
  on.open.post('/auth/login-otp', (call) => {
    const address = addressOf(call);
    checkCode(call.text('token'));
    const account =
      findByAddress(call.world, address) ?? register(call.world, { [address.type]: address.value });
    return createSessionBody(call.world, account);
  });
  on.open.post('/auth/login', (call) => {
    const address = addressOf(call);
    const account = findByAddress(call.world, address);
    const password = call.text('password');
    if (!account || !PASSWORD_EMAILS.includes(account.email) || password.length < 6 || password === '000000')
      throw new HttpError(400, '账号或密码错误', 'invalid_credentials');
    return createSessionBody(call.world, account);
  });
  on.open.post('/auth/login-token-verify', (call) => {
    if (!call.text('token')) throw new HttpError(400, '一键登录失败');
    return createSessionBody(call.world, accountOf(call.world, 'u-complete'));
  });
  on.open.post('/auth/login-wechat-code', signInByWechat);
  on.open.post('/auth/login-wechat-code-web', signInByWechat);
  on.post('/auth/login-oauth', (call) => {
    const account = accountOf(call.world, call.me);
    if (call.text('user_id') !== account.user_id) throw new HttpError(403, '账号不匹配');
    account.nickname ||= call.text('nickname');
    return { success: true };
  });

  on.open.post('/auth/otp-custom', (call) => {
    if (!findByAddress(call.world, addressOf(call))) throw new HttpError(404, '账号不存在');
    return { success: true };
  });
  on.open.post('/auth/otp-custom/verify', (call) => {
    const account = findByAddress(call.world, addressOf(call));
    checkCode(call.text('otp'));
    return { user_id: accountOf(call.world, account?.user_id).user_id };
  });
  on.open.delete('/auth/account', (call) => {
    const account = accountOf(call.world, call.text('user_id'));
    const type = call.text('type');
    for (const kind of ['email', 'phone'] as const) {
      if (type === kind || type === 'both') checkCode(call.text(`${kind}_otp`));
    }
    if (!['email', 'phone', 'both'].includes(type)) throw new HttpError(400, '请先完成身份验证');
    deleteAccount(call.world, account);
    return { success: true };
  });

  on.post('/auth/bind-account-otp', (call) => {
    const address = addressOf(call);
    if (findByAddress(call.world, address))
      throw new HttpError(
        409,
        `该${address.type === 'email' ? '邮箱' : '手机号'}已被其他账号绑定`,
        'already_bound',
      );
    return { success: true };
  });
  on.patch('/auth/bind-account', (call) => {
    const address = addressOf(call);
    checkCode(call.text('otp'));
    const account = accountOf(call.world, call.me);
    const otherAccount = findByAddress(call.world, address);
    if (otherAccount && otherAccount !== account) throw new HttpError(409, '该账号已被绑定', 'already_bound');
    account[address.type] = address.value;
    return createSessionBody(call.world, account);
  });
  on.post('/auth/bind-wechat-web', (call) => {
    const { unionid, nickname } = redeemWechatCode(call.world, call.text('code'));
    const account = accountOf(call.world, call.me);
    const otherAccount = call.world.get(accounts).find((other) => other.wechat_unionid === unionid);
    if (otherAccount && otherAccount !== account) throw new HttpError(409, '该微信已绑定其他账号');
    Object.assign(account, { wechat_unionid: unionid, wechat_nickname: nickname });
    return { message: '绑定成功' };
  });
  on.post('/auth/unbind-wechat', (call) => {
    const account = accountOf(call.world, call.me);
    if (!account.wechat_unionid) throw new HttpError(400, '当前账号未绑定微信');
    if (!account.phone && !account.email) throw new HttpError(400, '请先绑定手机号或邮箱');
    Object.assign(account, { wechat_unionid: null, wechat_nickname: null });
    return { message: '解绑成功' };
  });

  on.post('/auth/wechat-bind-lookup', (call) => {
    const account = findByAddress(call.world, addressOf(call));
    if (!account || account.user_id === call.me) throw new HttpError(404, '未找到该手机号对应的账号');
    const { user_id, nickname, phone, created_at, avatar } = account;
    return {
      user_id,
      nickname,
      created_at,
      avatar: avatar && `${call.base}/storage/v1/object/public/avatars/${avatar}`,
      masked_phone: phone.replace(/^\+86(\d{3})\d{4}/, '$1****'),
    };
  });
  on.post('/auth/wechat-bind-send-otp', (call) => {
    accountOf(call.world, call.text('user_id'));
    return { success: true };
  });
  on.post('/auth/wechat-bind-account', (call) => {
    checkCode(call.text('otp'));
    const older = accountOf(call.world, call.text('user_id'));
    if (older.user_id === call.me) throw new HttpError(400, '不能绑定到当前账号');
    mergeAccounts(call.world, accountOf(call.world, call.me), older);
    return createSessionBody(call.world, older);
  });

  on.open.post('/session/handoff/exchange', (call) => {
    const user_id = call.world.get(handoffs)[call.text('code')];
    if (!user_id) throw new HttpError(404, '链接已失效');
    const { token, expires } = openSession(call.world, user_id, { view_only: true, lasts: 8 * HOUR });
    return { data: { view_token: token, user_id, expires_at: new Date(expires).toISOString() } };
  });

  on.get('/user-info/:id', (call) => {
    if (!mayManage(call.world, call.me, call.params['id'] ?? '')) throw new HttpError(403, '无权查看该用户');
    return userInfo(call, accountOf(call.world, call.params['id']));
  });
  on.patch('/user-info/:id', (call) => {
    if (call.params['id'] !== call.me) throw new HttpError(403, '无权修改该用户');
    const account = accountOf(call.world, call.me);
    const { nickname, username, avatar, first_accessed } = { ...account, ...call.body };
    if (!nickname.trim()) throw new HttpError(400, '昵称不能为空');
    Object.assign(account, { nickname, username, avatar, first_accessed });
    return userInfo(call, account);
  });
  on.post('/user-info/:id/unbind-email', (call) => {
    checkCode(call.text('otp'));
    const account = accountOf(call.world, call.me);
    if (!account.phone) throw new HttpError(400, '请先绑定手机号');
    account.email = '';
    return { message: '邮箱解绑成功' };
  });

  on.root.open.post('/auth/v1/token', (call) => {
    const open = call.world.get(sessions);
    const old = open.find((session) => session.refresh_token === call.text('refresh_token'));
    if (!old) throw new HttpError(400, '登录已过期，请重新登录', 'refresh_token_not_found');
    // Each refresh token works once; the old access token stays valid until it expires.
    old.refresh_token = crypto.randomUUID();
    const { phone: _phone, ...session } = createSessionBody(call.world, accountOf(call.world, old.user_id));
    const expires_in = Math.round(session.expires_at - call.clock.now() / 1000);
    return { ...session, token_type: 'bearer', expires_in, user: { id: old.user_id } };
  });
  on.root.get('/auth/v1/user', (call) => {
    const { user_id, email, phone, nickname, created_at } = accountOf(call.world, call.me);
    return { id: user_id, email, phone, created_at, user_metadata: { name: nickname, email } };
  });
});
