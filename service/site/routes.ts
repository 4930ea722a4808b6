import { issueWechatCode } from '../account/sign-in';
import { POINTS_PER_COMPANY } from '../agents/prices';
import { CHECK_PRICE } from '../background-check/quota';
import { apiPath, escapeHtml, fileResponse, html, HttpError, notImplemented, routes } from '../core';
import { MAIL_POINTS } from '../outreach/pool/sending';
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

const EXAMPLE = '<p>这是本地服务的示例页面。</p>';
const { withoutContacts, withContacts } = POINTS_PER_COMPANY;
/** The help for all parts of the client. */
const HELP = `<ol>
<li>找买家：在「聊天」里说“帮我找 5 家德国的进口商”。第一次会先问你卖什么。
<li>看公司：找到的公司都在「客户」里，点开能看到联系人和海关记录。
<li>发开发信：在公司上点「加入触达」，新建触达助手，绑定邮箱。信写好后，你批准了才会发出。
<li>绑定邮箱：填邮箱地址，服务器地址会自动填好，没有的话问邮箱服务商。授权码请随便写一个，这里不需要真的。
<li>看回复：在「智能触达」的「发信记录」里，也在「邮件」里。
<li>建企业档案：在「企业档案」里上传资料，内容会成为可以搜索的页面。
</ol>
<p>小鱼干：找一家客户 ${withoutContacts}，带联系人邮箱 ${withContacts}；背景调查 ${CHECK_PRICE}；发一封开发信 ${MAIL_POINTS}。其他的开始前会写明。</p>
<p>这里是本地演示：公司都是虚构的，邮件不会真的发出。</p>`;

const plainPage = (
  title: string,
  content: string,
) => `<!doctype html><html lang="zh-CN"><meta charset="utf-8">
<title>${escapeHtml(title)}</title>
<style>body{max-width:640px;margin:15vh auto;padding:0 24px;font:16px/1.8 system-ui,"Noto Sans CJK SC",sans-serif;color:#1d2129}</style>
<h1>${escapeHtml(title)}</h1>${content}</html>`;

export default routes((on) => {
  for (const [path, title] of Object.entries(EXTERNAL_PAGES))
    on.root.open.get(path, ({ params }) =>
      html(plainPage(params['title'] ?? title, path.startsWith('/blog') ? HELP : EXAMPLE)),
    );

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
