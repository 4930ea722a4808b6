import { escapeHtml, fill } from '../core';
import { smallPage } from './small-page';
import content from './wechat.html?raw';

/** Users who can scan the code: one without an account, one with an account. */
export const WECHAT_USERS: Record<string, string> = { 'wx-guest': '微信用户', 'wx-complete': '知远' };

/** A stand-in for WeChat's page with the QR code. */
export function wechatPage(query: URLSearchParams): string {
  const field = (name: string) =>
    `<input type="hidden" name="${name}" value="${escapeHtml(query.get(name) ?? '')}">`;
  const people = Object.entries(WECHAT_USERS).map(
    ([unionid, nickname]) => `<option value="${unionid}">${nickname}</option>`,
  );
  const values = { fields: field('redirect_uri') + field('state'), people: people.join('') };
  return smallPage('微信登录', fill(content, values));
}

/** The address to which WeChat redirects, or null when it is not a web address. */
export function redirectAddress(query: URLSearchParams, code: string | null): URL | null {
  const address = query.get('redirect_uri') ?? '';
  if (!/^https?:/i.test(address) || !URL.canParse(address)) return null;
  const target = new URL(address);
  const answer = code ? { code } : { error: 'access_denied', error_description: '用户拒绝授权' };
  const values = { ...answer, state: query.get('state') ?? '' };
  for (const [name, value] of Object.entries(values)) target.searchParams.set(name, value);
  return target;
}
