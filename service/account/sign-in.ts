import { defineData, HttpError, remove, type Call, type World } from '../core';
import { openSession, sessions } from '../core/sessions';
import { bookPoints } from '../credit/ledger';
import { WELCOME_POINTS } from '../credit/packages';
import { emptyAccount, type Account } from './records';
import { accounts } from './seed';

interface Address {
  type: 'email' | 'phone';
  value: string;
}

/** Reads and validates the e-mail address or phone number of a request. */
export function addressOf(call: Call): Address {
  const type = call.text('type') || (call.text('email') ? 'email' : 'phone');
  const value = call.text(type);
  if (type === 'email' && /^\S+@\S+\.\S+$/.test(value)) return { type, value: value.toLowerCase() };
  if (type === 'phone' && /^\+?\d{11,15}$/.test(value)) {
    return { type, value: value.startsWith('+') ? value : `+86${value}` };
  }
  throw new HttpError(400, type === 'email' ? '邮箱格式不正确' : '手机号格式不正确', 'invalid_address');
}

/** No code is ever sent to the user: any six digits are right, except 000000, which tests the error. */
export function checkCode(code: string): void {
  if (!/^\d{6}$/.test(code) || code === '000000')
    throw new HttpError(400, '验证码错误或已过期', 'otp_invalid');
}

export const findByAddress = (world: World, { type, value }: Address): Account | undefined =>
  world.get(accounts).find((account) => account[type] === value);

export function register(world: World, given: Partial<Account>): Account {
  const number = world.nextId('user');
  const account: Account = {
    ...emptyAccount(`u-${number}`, world.time()),
    nickname: `用户${number}`,
    username: `user${number}`,
    ...given,
  };
  world.get(accounts).push(account);
  bookPoints(world, {
    user_id: account.user_id,
    operation: '新用户赠送',
    points: WELCOME_POINTS,
  });
  return account;
}

/** The response of every sign-in route. */
export function createSessionBody(world: World, account: Account) {
  const session = openSession(world, account.user_id);
  return {
    access_token: session.token,
    refresh_token: session.refresh_token,
    user_id: account.user_id,
    expires_at: Math.floor(session.expires / 1000),
    phone: account.phone,
  };
}

/** Moves all records and the WeChat sign-in of one account to another, and deletes the first. */
export function mergeAccounts(world: World, from: Account, into: Account): void {
  for (const records of Object.values(world.data.parts)) {
    if (!Array.isArray(records) || records === world.get(accounts)) continue;
    for (const record of records as { user_id?: string }[]) {
      if (record && record.user_id === from.user_id) record.user_id = into.user_id;
    }
  }
  into.wechat_unionid ??= from.wechat_unionid;
  into.wechat_nickname ??= from.wechat_nickname;
  if (!into.email) into.email = from.email;
  deleteAccount(world, from);
}

export function deleteAccount(world: World, account: Account): void {
  remove(world.get(accounts), (other) => other === account);
  remove(world.get(sessions), ({ user_id }) => user_id === account.user_id);
}

interface WechatCode {
  code: string;
  unionid: string;
  nickname: string;
}
/** Codes issued by the WeChat page and not yet redeemed. */
const wechatCodes = defineData('wechat-codes', (): WechatCode[] => []);

export function issueWechatCode(world: World, unionid = 'wx-guest', nickname = '微信用户'): string {
  const code = crypto.randomUUID();
  world.get(wechatCodes).push({ code, unionid, nickname });
  return code;
}

export function redeemWechatCode(world: World, code: string): WechatCode {
  const codes = world.get(wechatCodes);
  const index = codes.findIndex((candidate) => candidate.code === code);
  const [redeemed] = index < 0 ? [] : codes.splice(index, 1);
  if (!redeemed) throw new HttpError(400, '微信授权已失效，请重试', 'wechat_code_invalid');
  return redeemed;
}
