import { escapeHtml } from '../core';

/** Users who can scan the code: one without an account, one with an account. */
export const WECHAT_USERS: Record<string, string> = { 'wx-guest': '微信用户', 'wx-complete': '知远' };

/** A stand-in for WeChat's page with the QR code. */
export function wechatPage(query: URLSearchParams): string {
  const field = (name: string) =>
    `<input type="hidden" name="${name}" value="${escapeHtml(query.get(name) ?? '')}">`;
  const people = Object.entries(WECHAT_USERS).map(
    ([unionid, nickname]) => `<option value="${unionid}">${nickname}</option>`,
  );
  return `<!doctype html><html lang="zh-CN"><meta charset="utf-8"><title>微信登录</title>
<style>
body{margin:0;min-height:100vh;display:grid;place-content:center;justify-items:center;gap:20px;font:15px/1.6 system-ui,"Noto Sans CJK SC",sans-serif;color:#1d2129;background:#f7f8fa}
img{width:200px;border-radius:12px;background:#fff;padding:12px}
form{display:grid;grid-template-columns:1fr 1fr;gap:12px;width:260px}
select{grid-column:span 2;padding:8px;font:inherit}
button{padding:10px;border:1px solid #dcdfe6;border-radius:8px;background:#fff;font:inherit;cursor:pointer}
button[value=yes]{background:#07c160;border-color:#07c160;color:#fff}
</style>
<img src="../install/image/wechat.png" alt="二维码">
<div>澜策 申请使用你的微信昵称、头像</div>
<form action="answer">
${field('redirect_uri')}${field('state')}
<select name="user" aria-label="微信用户">${people.join('')}</select>
<button name="agreed" value="no">拒绝</button><button name="agreed" value="yes">同意</button>
</form></html>`;
}

/** The address to which WeChat redirects, or null when it is not a web address. */
export function redirectAddress(query: URLSearchParams, code: string | null): URL | null {
  const address = query.get('redirect_uri') ?? '';
  if (!/^https?:/i.test(address) || !URL.canParse(address)) return null;
  const target = new URL(address);
  if (code) target.searchParams.set('code', code);
  else {
    target.searchParams.set('error', 'access_denied');
    target.searchParams.set('error_description', '用户拒绝授权');
  }
  target.searchParams.set('state', query.get('state') ?? '');
  return target;
}
