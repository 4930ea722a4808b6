import { issueWechatCode } from '../account/sign-in';
import { apiPath, escapeHtml, fileResponse, html, HttpError, notImplemented, routes } from '../core';
import { redirectAddress, WECHAT_USERS, wechatPage } from './wechat';

/** Pages on other web sites that the client opens, with their titles. An article has its title in its address. */
const EXTERNAL_PAGES = {
  '/forms/feedback': '意见反馈表',
  '/forms/old-user': '老用户问卷',
  '/forms/new-user': '新用户问卷',
  '/wiki/invitation': '邀请好友说明',
  '/blog/:page*': '帮助中心',
  '/articles/:title*': '文章',
};

const plainPage = (title: string) => `<!doctype html><html lang="zh-CN"><meta charset="utf-8">
<title>${escapeHtml(title)}</title>
<style>body{max-width:640px;margin:15vh auto;padding:0 24px;font:16px/1.8 system-ui,"Noto Sans CJK SC",sans-serif;color:#1d2129}</style>
<h1>${escapeHtml(title)}</h1><p>这是本地服务的示例页面。</p></html>`;

export default routes((on) => {
  for (const [path, title] of Object.entries(EXTERNAL_PAGES))
    on.root.open.get(path, ({ params }) => html(plainPage(params['title'] ?? title)));

  on.root.open.get('/wechat/qrconnect', (call) => html(wechatPage(call.query)));
  on.root.open.get('/wechat/answer', ({ query, world }) => {
    const user = query.get('user') ?? 'wx-guest';
    const agreed = query.get('agreed') === 'yes';
    const target = redirectAddress(query, agreed ? issueWechatCode(world, user, WECHAT_USERS[user]) : null);
    if (!target) throw new HttpError(400, '回调地址无效');
    return new Response(null, { status: 302, headers: { location: target.href } });
  });

  // Everything else is the client as a web site: its files, and its page at all other addresses.
  on.root.open.get('/:path*', async ({ params, base, service: { site } }) => {
    const path = params['path'] ?? '';
    if (apiPath(`/${path}`)) throw notImplemented();
    const file = path ? await site?.file(path) : null;
    if (file) {
      const response = fileResponse(file.content, file.type);
      // Their names change with their content.
      if (/^assets\/[^/]+-[\w-]{8}\.\w+$/.test(path))
        response.headers.set('cache-control', 'max-age=31536000, immutable');
      return response;
    }
    const page = /\.\w+$/.test(path) ? null : await site?.page(base);
    if (!page) throw new HttpError(404, '页面不存在');
    return html(page);
  });
});
