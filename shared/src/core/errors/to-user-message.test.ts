import { afterEach, expect, it, vi } from 'vitest';
import { isUserReadableText } from './readable-text';
import { formatOpsApiError, toUserMessage } from './to-user-message';

afterEach(() => vi.restoreAllMocks());

it.each([
  [{ status: 499 }, 'cancelled', ''],
  [{ error: '认证失败', status: 401 }, 'unauthorized', '登录状态已失效，请重新登录'],
  [{ error: '小鱼干不足，请充值', status: 400 }, 'business', '小鱼干不足，请充值'],
  [{ error: 'bad input', status: 422 }, 'validation', '填写内容有误，请检查后重试'],
  [{ error: '请求失败', status: 400 }, 'business', '请求失败'],
  [{ error: '请求失败', data: { message: '验证码已过期' }, status: 400 }, 'business', '验证码已过期'],
  [new TypeError('Failed to fetch'), 'network', '网络异常，请稍后重试'],
  [{ error: 'Failed to fetch', status: 502 }, 'network', '网络异常，请稍后重试'],
  [{ error: 'Failed to fetch', status: 400 }, 'validation', '填写内容有误，请检查后重试'],
  [{ error: 'signal timed out', status: 500 }, 'timeout', '请求超时，请稍后重试'],
  [{ error: 'Unexpected token', status: 500 }, 'server', '服务暂时不可用，请稍后重试'],
  [{ data: { error: '名称已存在' }, status: 400 }, 'business', '名称已存在'],
  [{ error: '名称已存在', status: 409 }, 'conflict', '名称已存在'],
  [
    { error: '请求失败', data: { message: '今天的次数已用完' }, status: 429 },
    'rate_limited',
    '今天的次数已用完',
  ],
  [{ error: '请求失败', status: 404 }, 'not_found', '内容不存在或已被删除'],
  [{ error: 'insufficient points', data: { code: 40001 }, status: 402 }, 'validation', '小鱼干不足，请充值'],
  [{ data: { code: 20003 }, status: 403 }, 'forbidden', '会话只读，无法完成该操作'],
  [undefined, 'unknown', '操作失败，请稍后重试'],
  ['oops', 'unknown', '操作失败，请稍后重试'],
])('%j is %s', (error, kind, message) => expect(toUserMessage(error)).toMatchObject({ kind, message }));

it('every error is "offline" without a connection, except cancellations', () => {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  expect(toUserMessage({ status: 401 }).kind).toBe('offline');
  expect(toUserMessage({ status: 499 }).kind).toBe('cancelled');
});

it('adds a retry hint to the fallback only if it has none', () => {
  expect(formatOpsApiError(null, '发送验证码失败')).toBe('发送验证码失败，请稍后重试');
  expect(formatOpsApiError('Oops', '请重新登录')).toBe('请重新登录');
});

it('reads the error code from the first field that holds a number', () => {
  expect(toUserMessage({ code: '7', errorCode: 8.5, data: { code: 9 } }).code).toBe(8);
  expect(toUserMessage({ data: { code: 9, status: 404 } })).toMatchObject({ code: 9, kind: 'not_found' });
});

it.each([
  ['中文ab', true],
  ['中文abc', false],
  ['中'.repeat(80), true],
  ['中'.repeat(81), false],
  ['调用api失败', false],
  ['订单 1234 失败', false],
  ['字段 user_id 有误', false],
  ['发生Exception了，请稍后再试一下吧', false],
  ['详见 https://a.cn 的说明文档说明', false],
  ['第一行\n第二行', false],
  [7, false],
])('%j is readable: %s', (text, readable) => expect(isUserReadableText(text)).toBe(readable));
