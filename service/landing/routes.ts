import { codedBody, html, escapeHtml } from '../core/responses';
import { routes } from '../core/router';
import { defineData } from '../core/world';
import { LAMPS } from '../trade/example';
import { tradeOf } from '../trade/trade';
import { exploreContent, itemsOf } from './explore';
import { claimGift, isClaimable } from './gifts';
import { promptBatches } from './prompts';

const servedBatches = defineData('prompt-batches', () => ({ count: 0 }));

const articlePage = (title: string) => `<!doctype html><html lang="zh-CN"><meta charset="utf-8">
<meta name="viewport" content="width=device-width"><title>${escapeHtml(title)}</title>
<style>body{max-width:640px;margin:10vh auto;padding:0 24px;font:16px/1.9 system-ui,"Noto Sans CJK SC",sans-serif;color:#1d2129}
h1{font-size:28px;line-height:1.4}small{color:#86909c}</style>
<h1>${escapeHtml(title)}</h1><small>澜策 · 示例文章</small>
<p>这是本地服务的示例页面。真正的文章由内容团队发布，客户端只负责把它打开。</p></html>`;

export default routes((on) => {
  on.open.get('/content/config', () => codedBody({ quick_prompt_enabled: true }));
  on.open.get('/content/quick-prompt/items', ({ base, world, session }) => {
    const batches = promptBatches(base, session ? tradeOf(world, session.user_id) : LAMPS);
    const turn = world.get(servedBatches);
    const batch = batches[turn.count % batches.length];
    turn.count += 1;
    return codedBody(batch);
  });
  on.open.get('/content/explore/tags', (call) => codedBody(exploreContent(call).tags));
  on.open.get('/content/explore/items', (call) => codedBody(itemsOf(call, call.query.get('tag') ?? '')));
  on.root.open.get('/articles/:title*', ({ params }) => html(articlePage(params['title'] ?? '')));

  on.get('/member-claim/status', ({ world, me }) => ({ data: { claimable: isClaimable(world, me) } }));
  on.post('/member-claim', ({ world, me }) => ({ data: claimGift(world, me) }));
});
