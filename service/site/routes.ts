import { bytes, html, notServed, Refusal } from '../core/answers';
import { routes } from '../core/router';

export default routes((on) => {
  on.root.open.get('/standin', () => html('<!doctype html><title>澜策本地服务</title>ok'));
  // Everything else is the client as a web site: its files, and its page at every other address.
  on.root.open.get('/:path*', async ({ params, base, service: { site } }) => {
    const path = params['path'] ?? '';
    if (/^(web|functions|auth\/v1|storage)\//.test(path)) throw notServed();
    const file = path ? await site?.file(path) : null;
    if (file) return bytes(file.content, file.type);
    const page = /\.\w+$/.test(path) ? null : await site?.page(base);
    if (!page) throw new Refusal(404, '页面不存在');
    return html(page);
  });
});
